using Engine;

/// <summary>
/// The board on which the player lays the blessings for a raid, before its fight. The game is paused meanwhile.
/// </summary>
public sealed class BlessingRaidPopup : PopupUI
{
    const string Aim = "raid.lay_help";

    /// <summary>Says on the frame of the board what the player wants there, or what his keys do.</summary>
    public required Text help;

    string _told = Aim;

    public BlessingRaidPopupController Controller => Object.Need<BlessingRaidPopupController>();

    /// <summary>The first blessing that can be carried up.</summary>
    public override Touchable? FirstForKeys => Controller.bingoBoardView_4X4.slots[0];

    /// <summary>Otherwise the press that is to lift the second blessing would begin the fight with one.</summary>
    public override bool KeepsKeysWhereLaid => true;

    /// <summary>
    /// Asks first: the player may have paid for this fight, and would have to fight without blessings.
    /// </summary>
    public override void GoBack() => Controller.AskToLeave();

    /// <summary>As long as no blessing lies on the board, a press leads to the first one.</summary>
    public override void RefuseKey() => KeyCursor.Instance.Offer(Controller.bingoBoardView_4X4.slots[0]);

    protected override void Update()
    {
        bool isByKeys = Game.Own<LastHand>().Now == Hand.Keys && KeyCursor.Instance.At is BingoSlotUI;
        string told = isByKeys ? BoardKeys.Tell(isReady: false) : Aim;
        if (_told == told)
            return;
        _told = told;
        help.Show(told);
    }
}
