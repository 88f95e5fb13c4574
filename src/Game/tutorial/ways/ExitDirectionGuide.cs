using System.Numerics;
using Engine;

/// <summary>
/// Two arrows around the hero: one leads to the way out, the other one to a blessing or something else that he would
/// miss. The object is only switched on while there is a goal.
/// </summary>
public sealed class ExitDirectionGuide : Component
{
    public required DirectionPointer elevatorPointer,
        blessingPointer;

    /// <summary>How near the hero must be, in cells, for an arrow to fly to its goal.</summary>
    public int gridProximityRange = 3;

    /// <summary>
    /// The height of a goal that has no picture, and the greatest height that is believed of a picture.
    /// </summary>
    public float targetFallbackTopHeight = 0.95f,
        maxTargetBoundsTopHeight = 1.35f;

    public Vector2 targetHoverOffset;
    public float targetHoverTopPadding = 0.95f,
        hoverLockDistance = 0.04f,
        hoverBobAmplitude = 0.04f,
        hoverBobSpeed = 3.5f;

    /// <summary>How fast the arrows move and turn: the higher, the faster.</summary>
    public float hoverEnterSmoothSpeed = 4,
        returnSmoothSpeed = 6,
        positionSmoothSpeed = 12,
        rotationSmoothSpeed = 20;

    /// <summary>The arrow is drawn pointing down.</summary>
    public float spriteFacingOffsetDegrees = 90;

    Player _player = null!; // Set when it is created.

    /// <summary>Where both arrows lead; null for one that leads nowhere.</summary>
    public (SceneObject? Elevator, SceneObject? Blessing) Goals
    {
        get => (elevatorPointer.Target, blessingPointer.Target);
        set
        {
            ShowElevator(value.Elevator);
            ShowBlessing(value.Blessing);
        }
    }

    internal Vector2 Nod => new(0, hoverBobAmplitude * MathF.Sin((float)(Clock.Time * hoverBobSpeed % MathF.Tau)));

    public void ShowElevator(SceneObject? target) => Show(elevatorPointer, target);

    public void ShowBlessing(SceneObject? target) => Show(blessingPointer, target);

    public void HideElevator() => Show(elevatorPointer, null);

    public void HideBlessing() => Show(blessingPointer, null);

    public void HideAll()
    {
        HideElevator();
        HideBlessing();
    }

    internal Vector2 Smooth(Vector2 from, Vector2 to, float speed) => from + (to - from) * PartOf(speed);

    internal float PartOf(float speed) => speed > 0 ? 1 - MathF.Exp(-speed * Clock.Delta) : 1;

    protected override void Created() => _player = Object.NeedInParents<Player>();

    protected override void LateUpdate()
    {
        elevatorPointer.Follow(this, _player.ThisGrid);
        blessingPointer.Follow(this, _player.ThisGrid);
        SwitchOn();
    }

    void Show(DirectionPointer pointer, SceneObject? target)
    {
        pointer.Show(target);
        SwitchOn();
    }

    void SwitchOn() => Object.IsOn = elevatorPointer.Target is not null || blessingPointer.Target is not null;
}
