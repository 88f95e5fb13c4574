using System.Collections;

/// <summary>
/// The popup with one pass and all its levels, which its <see cref="PassUIBattlePassController"/> fills.
/// </summary>
public sealed class PassUIBattlePassPopupUI : PopupUI
{
    public PassUIBattlePassController Controller => Object.Need<PassUIBattlePassController>();

    /// <summary>A pass counts as seen only once the popup is open.</summary>
    public override IEnumerator OpenSequence()
    {
        yield return base.OpenSequence();
        Controller.NotifyDetailPresented();
    }
}
