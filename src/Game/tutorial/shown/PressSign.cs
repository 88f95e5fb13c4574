using System.Numerics;
using Engine;

/// <summary>
/// One way to press, shown over and over: a key, a finger or a mouse goes down, stays there for as long as it must,
/// and something comes of it.
/// </summary>
public sealed class PressSign : Component
{
    const float TurnSeconds = 2.4f,
        DownSeconds = 0.1f,
        DepthCells = 0.06f,
        PopSeconds = 0.35f,
        Before = 0.7f,
        Larger = 0.35f;

    public required float heldSeconds;

    /// <summary>
    /// The finger presses the key, for players who steer by touch: alone it would seem to point at what stands beside
    /// the hero.
    /// </summary>
    public required SceneObject key,
        finger;

    /// <summary>Takes the place of the key for whoever has clicked last, and as long as nobody has pressed.</summary>
    public required SceneObject mouse;

    /// <summary>Shows what the press does.</summary>
    public required SceneObject gain;

    /// <summary>Fills as long as the key is held.</summary>
    public Bar? charge;

    LastHand _hand = null!; // Set when it is created.
    Vector2 _keyPlace,
        _fingerPlace,
        _gainSize;
    float _chargeLength;
    double _since;

    protected override void Created()
    {
        _hand = Game.Own<LastHand>();
        _keyPlace = key.LocalPosition;
        _fingerPlace = finger.LocalPosition;
        _gainSize = gain.LocalScale;
        _chargeLength = charge?.size.X ?? 0;
    }

    protected override void Enabled() => _since = Clock.RealTime;

    protected override void Update()
    {
        float at = (float)((Clock.RealTime - _since) % TurnSeconds),
            since = at - heldSeconds;
        Vector2 down = new(0, DepthCells * Math.Clamp(Math.Min(at, -since) / DownSeconds, 0, 1));
        mouse.IsOn = _hand.Now == Hand.Mouse;
        key.IsOn = !mouse.IsOn;
        finger.IsOn = _hand.Now == Hand.Finger;
        key.LocalPosition = mouse.LocalPosition = _keyPlace - down;
        finger.LocalPosition = _fingerPlace - down;
        if (charge is not null)
            charge.size.X = _chargeLength * Math.Clamp(at / heldSeconds, 0, 1);
        gain.LocalScale = _gainSize * (since < 0 ? Before : 1 + Larger * Math.Max(0, 1 - since / PopSeconds));
    }
}
