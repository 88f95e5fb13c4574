using Engine;

/// <summary>
/// On a button that spends something, agrees to it or empties a list. Nobody buys what he hasn't seen: a press that
/// comes together with its screen was meant for what was there before, and a key that only goes on doesn't press it.
/// </summary>
public sealed class Spends : Component
{
    internal const float UnseenSeconds = 0.4f;

    /// <summary>Whoever still presses on after so long means it.</summary>
    const float LongestRowSeconds = 2;

    /// <summary>The button comes into the place of another, so a second press on that one would be for this.</summary>
    public bool takesPlace;

    /// <summary>The button comes while the player presses away what he sees, so it waits for the end of that.</summary>
    public bool followsRow;

    /// <summary>The button only takes what is the player's, so nobody needs to steer there.</summary>
    public bool onlyTakes;

    /// <summary>
    /// What the button takes away doesn't come back. From another part of the screen keys need a second step to it, or
    /// one too many there would end here.
    /// </summary>
    public bool comesLast;

    double _seenFrom;

    Button Button => field ??= Object.Need<Button>();

    /// <summary>Call it when keys have led the frame here, or when it has returned.</summary>
    public void WaitUntilSeen()
    {
        if (!onlyTakes)
            Button.DeafUntil = Math.Max(Button.DeafUntil, Clock.RealTime + UnseenSeconds);
    }

    protected override void Enabled()
    {
        _seenFrom = takesPlace ? Clock.RealTime : Object.GetInParents<PopupUI>()?.CameAt ?? double.NegativeInfinity;
        Button.DeafUntil = _seenFrom + UnseenSeconds;
    }

    protected override void Update()
    {
        if (followsRow && !Clock.IsRealOver(Button.DeafUntil) && !Clock.IsRealOver(_seenFrom + LongestRowSeconds))
            Button.DeafUntil = Math.Max(Button.DeafUntil, Game.Own<RestingHands>().PressedAt + UnseenSeconds);
    }
}
