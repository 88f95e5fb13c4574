using Engine;

/// <summary>
/// On a button that spends something, agrees to it or empties a list. It keeps players from buying what they haven't
/// seen: the button ignores presses for a moment after it has appeared, and keys don't press it before they have led
/// the frame there.
/// </summary>
public sealed class Spends : Component
{
    /// <summary>A player who is still pressing after this time does mean the button.</summary>
    const float LongestRowSeconds = 2;

    /// <summary>
    /// The button takes the place of another one, so a double press on that one would press this one, too.
    /// </summary>
    public bool takesPlace;

    /// <summary>
    /// The button appears while the player quickly presses through something, so it waits until he stops.
    /// </summary>
    public bool followsRow;

    /// <summary>The button only gives the player what is his, so keys may press it at once.</summary>
    public bool onlyTakes;

    /// <summary>The player has opened this screen for it, so keys may press it as soon as he has seen it.</summary>
    public bool isExpected;

    /// <summary>
    /// What the button takes away doesn't come back. Keys need a second press to reach it from another part of the
    /// screen, or a player who presses once too often there would end up here.
    /// </summary>
    public bool comesLast;

    double _seenFrom;

    Button Button => field ??= Object.Need<Button>();

    /// <summary>
    /// Whether keys press that button only after the player has led the frame there himself: a press that he hasn't
    /// aimed spends nothing.
    /// </summary>
    public static bool MustBeAimedAt(Button button) =>
        button.Object.Get<Spends>() is { onlyTakes: false, isExpected: false };

    /// <summary>To be called when the frame has come to the button, by keys or by itself.</summary>
    public void WaitUntilSeen()
    {
        if (!onlyTakes)
            EarlyPresses.KeepFrom(Button);
    }

    protected override void Enabled()
    {
        _seenFrom = takesPlace ? Clock.RealTime : Object.GetInParents<PopupUI>()?.CameAt ?? double.NegativeInfinity;
        EarlyPresses.KeepFrom(Button, _seenFrom);
    }

    protected override void Update()
    {
        if (followsRow && !Clock.IsRealOver(Button.DeafUntil) && !Clock.IsRealOver(_seenFrom + LongestRowSeconds))
            EarlyPresses.KeepFrom(Button, Game.Own<RestingHands>().PressedAt);
    }
}
