using System.Numerics;
using Engine;

/// <summary>Says that the game waits for a tap: a finger taps, or a key is pressed, whichever the player uses.</summary>
public sealed class TapSign : Component
{
    public required TappingHand finger, key;

    protected override void Enabled() => Show();
    protected override void LateUpdate() => Show();

    void Show()
    {
        bool byFinger = Game.Own<LastHand>().IsFinger;
        (finger.Object.IsOn, key.Object.IsOn) = (byFinger, !byFinger);
        (byFinger ? finger : key).TapAt(Vector2.Zero);
    }
}
