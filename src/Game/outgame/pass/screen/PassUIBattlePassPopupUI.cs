/// <summary>
/// The popup with one pass and all its levels, which its <see cref="PassUIBattlePassController"/> fills.
/// </summary>
public sealed class PassUIBattlePassPopupUI : PopupUI
{
    public PassUIBattlePassController Controller => Object.Need<PassUIBattlePassController>();

    protected override void Shown() => Controller.NotifyDetailPresented();
}
