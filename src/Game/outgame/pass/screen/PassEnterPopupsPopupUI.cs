/// <summary>
/// The list of passes. What lies in it is looked after by its <see cref="PassEnterPopupsController"/>.
/// </summary>
public sealed class PassEnterPopupsPopupUI : PopupUI
{
    public PassEnterPopupsController Controller => Object.Need<PassEnterPopupsController>();

    protected override void OnOpen() => Controller.Open();
}
