using System.Collections;

/// <summary>
/// One pass, with all its levels. What lies in it is looked after by its <see cref="PassUIBattlePassController"/>.
/// </summary>
public sealed class PassUIBattlePassPopupUI : PopupUI
{
    public PassUIBattlePassController Controller => Object.Need<PassUIBattlePassController>();

    /// <summary>Only what has stood before the player counts as seen.</summary>
    public override IEnumerator OpenSequence()
    {
        yield return base.OpenSequence();
        Controller.NotifyDetailPresented();
    }
}
