/// <summary>Where the blessings of a raid are laid, before its fight. Play waits meanwhile.</summary>
public sealed class BlessingRaidPopup : PopupUI
{
    public BlessingRaidPopupController Controller => Object.Need<BlessingRaidPopupController>();

    /// <summary>Asks first, since the player has paid and would fight without blessings.</summary>
    public override void GoBack() => Controller.AskToLeave();
}
