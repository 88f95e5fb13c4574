/// <summary>Where the blessings of a raid are laid, before its fight. Play waits meanwhile.</summary>
public sealed class BlessingRaidPopup : PopupUI
{
    public BlessingRaidPopupController Controller => Object.Need<BlessingRaidPopupController>();

    /// <summary>Whoever has paid is asked before he fights without them.</summary>
    public override void GoBack() => Controller.AskToLeave();
}
