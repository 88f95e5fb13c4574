using System.Numerics;
using Engine;

/// <summary>
/// One arrow of <see cref="ExitDirectionGuide"/>. It stays beside the hero and points at its goal. When he comes near
/// the goal, the arrow flies there, stops above it and bobs up and down until he walks away.
/// </summary>
public sealed class DirectionPointer : Component
{
    /// <summary>Hats have wide brims, which would also hide arrows that point up at an angle.</summary>
    const float WideHat = 1.7f;

    /// <summary>The picture points down.</summary>
    public required Sprite arrow;

    /// <summary>How far from the middle of the hero the arrow lies.</summary>
    public float orbitRadius = 0.75f;

    /// <summary>Heroes wear high hats: an arrow that points up lies this much further away.</summary>
    public float hatHeight = 0.4f;

    Ref<SceneObject> _target;
    Vector2 _slot,
        _at,
        _settledAt,
        _settledOn;
    float _angle;

    /// <summary>The arrow has left the hero.</summary>
    public bool IsHovering { get; private set; }

    /// <summary>The arrow has reached its place over the goal.</summary>
    public bool IsSettled { get; private set; }

    public SceneObject? Target => _target.Now;

    /// <summary>An angle of 0 points down, where no hat is in the way.</summary>
    Vector2 Aside =>
        new(0, -orbitRadius - hatHeight * Math.Clamp(-WideHat * MathF.Cos(float.DegreesToRadians(_angle)), 0, 1));

    internal void Show(SceneObject? target)
    {
        if (target is null)
            Hide();
        else
        {
            // An arrow that keeps its goal also keeps its place.
            if (_target.Now != target)
                Return();
            _target = target;
            Object.IsOn = true;
        }
    }

    internal void Hide()
    {
        Return();
        _target = default;
        Object.IsOn = false;
    }

    /// <summary>Call it after everybody has moved.</summary>
    internal void Follow(ExitDirectionGuide guide, Grid? hero)
    {
        if (_target.Now is not { } target)
        {
            Hide();
            return;
        }
        Grid? cell = WayGoals.CellOf(target);
        Vector2 goal = cell is null ? target.Position : new(cell.x, cell.y);
        if (ObjectRangeDetector.Circle(cell, hero, guide.gridProximityRange))
            Hover(guide, IsSettled ? _settledOn : new(goal.X, WayGoals.TopOf(target, goal.Y, guide)));
        else
            Orbit(guide, goal);
    }

    protected override void Created()
    {
        _slot = Object.LocalPosition;
        arrow.Object.LocalPosition = new(0, -orbitRadius);
    }

    void Orbit(ExitDirectionGuide guide, Vector2 goal)
    {
        Return();
        Object.LocalPosition = guide.Smooth(Object.LocalPosition, _slot, guide.returnSmoothSpeed);
        arrow.Object.LocalPosition = guide.Smooth(arrow.Object.LocalPosition, Aside, guide.positionSmoothSpeed);
        Turn(guide, goal - arrow.Object.Position);
    }

    void Hover(ExitDirectionGuide guide, Vector2 seen)
    {
        if (IsHovering)
            Fly(guide, seen);
        else
        {
            // In the step in which it leaves the hero it stays where it was seen.
            IsHovering = true;
            _at = arrow.Object.Position;
            arrow.Object.LocalPosition = Vector2.Zero;
        }
        Object.Position = _at;
        Turn(guide, seen - arrow.Object.Position);
    }

    void Fly(ExitDirectionGuide guide, Vector2 seen)
    {
        if (IsSettled)
        {
            _at = _settledAt + guide.Nod;
            return;
        }
        Vector2 place = seen + guide.targetHoverOffset + new Vector2(0, guide.targetHoverTopPadding);
        _at = guide.Smooth(_at, place, guide.hoverEnterSmoothSpeed);
        if (Vector2.DistanceSquared(_at, place) > guide.hoverLockDistance * guide.hoverLockDistance)
            return;
        IsSettled = true;
        _settledAt = place;
        _settledOn = seen;
        _at = place;
    }

    void Return() => (IsHovering, IsSettled) = (false, false);

    /// <summary>Turns the arrow the short way round. On the goal itself it stays as it is.</summary>
    void Turn(ExitDirectionGuide guide, Vector2 way)
    {
        const float LeastSquared = 0.0001f;
        // Like things on cells, but also in front of those that stand up to five rows below it.
        const int InFront = 10050,
            RowOrder = 10;
        if (way.LengthSquared() <= LeastSquared)
            return;
        float wanted = Angles.Of(way) + guide.spriteFacingOffsetDegrees,
            turn = MathF.IEEERemainder(wanted - _angle, 360);
        _angle += turn * guide.PartOf(guide.rotationSmoothSpeed);
        Object.LocalAngle = IsHovering ? 0 : _angle;
        arrow.Object.LocalAngle = IsHovering ? _angle : 0;
        arrow.order = InFront - (int)MathF.Round(RowOrder * Object.Position.Y);
    }
}
