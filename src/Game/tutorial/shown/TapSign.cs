using System.Numerics;
using Engine;

/// <summary>
/// Says that the game waits for a tap: a finger taps, or a key or the mouse is pressed, whichever the player uses.
/// </summary>
public sealed class TapSign : Component
{
    /// <summary>Lays the fingertip on the edge of the words that are tapped away.</summary>
    static readonly Vector2 _fingertip = new(-4, 24);

    public required TappingHand finger,
        key;

    /// <summary>The first LateUpdate comes a step later. Until then finger and key would both be seen.</summary>
    protected override void Enabled() => Show();

    protected override void LateUpdate() => Show();

    void Show()
    {
        bool byFinger = Game.Own<LastHand>().Now == Hand.Finger;
        (finger.Object.IsOn, key.Object.IsOn) = (byFinger, !byFinger);
        if (byFinger)
            finger.TapAt(_fingertip);
        else
            key.TapAt(Vector2.Zero);
    }
}
