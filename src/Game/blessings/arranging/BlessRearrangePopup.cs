using Engine;

/// <summary>The screen on which the player rearranges the blessings of the board.</summary>
public sealed class BlessRearrangePopup : PopupUI
{
    /// <summary>Says on the frame of the board what the player can do, or what he would lose.</summary>
    public required Text help;

    /// <summary>Shows what the lines will bring, on a panel that is there only for that.</summary>
    public required Text about;
    public required Box plate;

    string? _told;

    /// <summary>The key cursor stays on the blessings until the player moves it to the button himself.</summary>
    public override bool KeepsKeysWhereLaid => true;

    public void Promise(BlessInstance?[,] board)
    {
        about.WriteBy(() => LinePromise.Write(board));
        plate.Object.IsOn = about.Value.Length > 0;
    }

    /// <summary>Closes the screen without changing anything.</summary>
    public override void GoBack() => Close();

    protected override void Update()
    {
        string told =
            Object.Need<BlessRearrangeController>().FeedsCurse ? "lesson.curse"
            : Game.Own<LastHand>().Now == Hand.Keys ? BoardKeys.Tell(isReady: true)
            : "board.arrange";
        if (_told == told)
            return;
        _told = told;
        help.Show(told);
    }
}
