/// <summary>
/// The board on which the player lays the blessings for a raid, before its fight. The game is paused meanwhile.
/// </summary>
public sealed class BlessingRaidPopup : PopupUI
{
    public BlessingRaidPopupController Controller => Object.Need<BlessingRaidPopupController>();

    /// <summary>
    /// Asks first: the player may have paid for this fight, and would have to fight without blessings.
    /// </summary>
    public override void GoBack() => Controller.AskToLeave();
}
