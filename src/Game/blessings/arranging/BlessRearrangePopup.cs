using Engine;

/// <summary>Where the blessings on the board change places.</summary>
public sealed class BlessRearrangePopup : PopupUI
{
    /// <summary>Words on the frame of the board: what a hand does there.</summary>
    public required Text help;

    string? _told;

    /// <summary>Keys stay with the blessings until the player goes to the button himself.</summary>
    public override bool KeepsKeysWhereLaid => true;

    /// <summary>Everything stays where it was.</summary>
    public override void GoBack() => Close();

    protected override void Update()
    {
        string told = Game.Own<LastHand>().Now == Hand.Keys ? BoardKeys.Tell(isReady: true) : "board.arrange";
        if (_told == told)
            return;
        _told = told;
        help.Show(told);
    }
}
