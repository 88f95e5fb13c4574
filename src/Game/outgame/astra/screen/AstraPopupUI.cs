/// <summary>Where star seeds become levels.</summary>
public sealed class AstraPopupUI : PopupUI
{
    public required AstraPopupController controller;

    /// <summary>Leads from the list of gifts to the stalk first.</summary>
    public override void GoBack()
    {
        if (controller.preview.Object.IsOn)
            controller.preview.Close();
        else
            base.GoBack();
    }
}
