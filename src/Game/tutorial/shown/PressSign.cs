using System.Numerics;
using Engine;

/// <summary>
/// Shows over and over how to press for one action: a key or a finger goes down and is held for as long as necessary,
/// and then a picture shows what that does.
/// </summary>
public sealed class PressSign : Component
{
    const float DownSeconds = 0.1f,
        DepthCells = 0.06f,
        PopSeconds = 0.35f,
        SizeBefore = 0.7f,
        PopSize = 0.35f;

    public required float heldSeconds;

    /// <summary>From one press to the next.</summary>
    public float turnSeconds = 2.4f;

    /// <summary>
    /// The finger is only shown to players who steer by touch. It always presses the key, since alone it would seem to
    /// point at something beside the hero.
    /// </summary>
    public required SceneObject key,
        finger;

    /// <summary>Takes the place of the key for players who click.</summary>
    public required Picture mouse;

    /// <summary>Shows what the press does.</summary>
    public required SceneObject gain;

    /// <summary>Fills as long as the key is held.</summary>
    public Bar? charge;

    /// <summary>
    /// How much of the press the player has done, from 0 to 1, while he is pressing himself. The sign then follows him:
    /// if its bar filled at another speed, he would let go too early.
    /// </summary>
    public float? OwnPress { get; set; }

    Picture? _keyPicture;
    Vector2 _keyPlace,
        _fingerPlace,
        _gainSize;
    float _chargeLength;
    double _since;

    LastHand LastHand => field ??= Game.Own<LastHand>();
    Sprite KeySprite => field ??= key.Need<Sprite>();

    protected override void Created()
    {
        _keyPicture = KeySprite.picture;
        _keyPlace = key.LocalPosition;
        _fingerPlace = finger.LocalPosition;
        _gainSize = gain.LocalScale;
        _chargeLength = charge?.size.X ?? 0;
    }

    protected override void Enabled() => _since = Clock.RealTime;

    protected override void Update()
    {
        float at = OwnPress * heldSeconds ?? (float)((Clock.RealTime - _since) % turnSeconds),
            since = at - heldSeconds;
        Vector2 down = new(0, DepthCells * Math.Clamp(Math.Min(at, -since) / DownSeconds, 0, 1));
        finger.IsOn = LastHand.Now == Hand.Finger;
        KeySprite.picture = LastHand.Now == Hand.Mouse ? mouse : _keyPicture;
        (key.LocalPosition, finger.LocalPosition) = (_keyPlace - down, _fingerPlace - down);
        if (charge is not null)
            charge.size.X = _chargeLength * Math.Clamp(at / heldSeconds, 0, 1);
        gain.LocalScale = _gainSize * (since < 0 ? SizeBefore : 1 + PopSize * Math.Max(0, 1 - since / PopSeconds));
    }
}
