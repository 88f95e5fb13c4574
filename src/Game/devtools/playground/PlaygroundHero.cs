using System.Numerics;
using Engine;

/// <summary>Steps from cell to cell and strikes, by keys, mouse or touch, to try rooms and fights.</summary>
public sealed class PlaygroundHero : Component
{
    public required AttackData attack;
    public required Template hit, criticalHit;

    Player? _hero;
    InputDirection? _direction;
    InputAction? _strike;
    Vector2 _next;

    protected override void Created()
    {
        _hero = Object.Get<Player>();
        Input input = Game.Of<Input>();
        _direction = new InputDirection(
            input.Add("up", Key.W, Key.Up, Key.ControllerUp, Key.StickUp), input.Add("down", Key.S, Key.Down, Key.ControllerDown, Key.StickDown),
            input.Add("left", Key.A, Key.Left, Key.ControllerLeft, Key.StickLeft), input.Add("right", Key.D, Key.Right, Key.ControllerRight, Key.StickRight));
        _direction.Began += way => _next = way;
        _strike = input.Add("attack", Key.Space, Key.J);
        input.PointerDown += (_, place) => Point(place);
    }

    protected override void Started()
    {
        if (_hero?.AttackSystem is not { } attacks) return;
        attacks.RegisterAttack(AttackType.Action, attack);
        attacks.onAttackHit += (_, info) => Pool.Get(info.IsCritical ? criticalHit : hit, new(info.HitPoint.X, info.HitPoint.Y));
    }

    protected override void Update()
    {
        if (Clock.Scale == 0) _next = Vector2.Zero;
        if (_hero is not { CurrentState: CharacterState.Idle, ThisGrid: { } cell } hero || Clock.Scale == 0) return;
        if (_strike is { IsHeld: true } && hero.PerformAttackAction(attack, onAttackTiming: Strike)) return;
        Vector2 way = _next != Vector2.Zero ? _next : _direction?.Way ?? Vector2.Zero;
        _next = Vector2.Zero;
        if (way == Vector2.Zero) return;
        hero.Direction = BlessingCardinalDirection.ToDirection(way);
        if (GridRepository.Instance?.GetGridInDirection(cell, hero.Direction) is { } to && to.IsPassable(MovementType.Ground, hero)) hero.PerformMoveAction(to);
    }

    void Strike()
    {
        if (_hero is { ThisGrid: { } cell } hero && GridRepository.Instance?.GetGridInDirection(cell, hero.Direction) is { } ahead)
            hero.AttackSystem?.GenerateAttack(attack, hero, targetingResult: new([ahead.vector3Pos]));
    }

    void Point(Vector2 place)
    {
        if (Game.Screens.Covers(place) || Game.Drawing.Camera is not { } camera) return;
        Vector2 way = camera.ToWorld(place) - Object.Position;
        _next = MathF.Abs(way.X) > MathF.Abs(way.Y) ? new(MathF.Sign(way.X), 0) : new(0, MathF.Sign(way.Y));
    }
}
