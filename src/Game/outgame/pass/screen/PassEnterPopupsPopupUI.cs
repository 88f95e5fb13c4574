/// <summary>
/// The popup with the list of passes, which its <see cref="PassEnterPopupsController"/> fills.
/// </summary>
public sealed class PassEnterPopupsPopupUI : PopupUI
{
    public PassEnterPopupsController Controller => Object.Need<PassEnterPopupsController>();

    protected override void OnOpen() => Controller.Open();
}
