/// <summary>
/// The board on which the player lays the blessings for a raid, before its fight. The game is paused meanwhile.
/// </summary>
public sealed class BlessingRaidPopup : PopupUI
{
    public BlessingRaidPopupController Controller => Object.Need<BlessingRaidPopupController>();

    /// <summary>Otherwise the press that is to lift the second blessing would begin the fight with one.</summary>
    public override bool KeepsKeysWhereLaid => true;

    /// <summary>
    /// Asks first: the player may have paid for this fight, and would have to fight without blessings.
    /// </summary>
    public override void GoBack() => Controller.AskToLeave();
}
