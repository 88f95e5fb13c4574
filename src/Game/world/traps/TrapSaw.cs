using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A saw that rolls from one redirector to the next and hurts everything that it touches. The redirector gives it a new
/// direction (<see cref="ChangeDirection"/>); there the saw rests for some seconds, warns, and sets out again. It moves
/// only while there is a fight.
/// </summary>
public sealed class TrapSaw : Component
{
    const float NearEnough = 0.01f,
        LeastWayBetweenTurns = 0.5f;

    /// <summary>The direction in which the saw rolls now. In its file it is the first one.</summary>
    public SawDirection InitialDirection;

    /// <summary>In cells per second.</summary>
    public float speed = 5;

    /// <summary>How long it rests at each redirector, and how long before the end of the rest it warns.</summary>
    public float restSeconds = 5,
        warningSeconds = 1;
    public SortingOrder sortOrder = SortingOrder.OverFeature;

    /// <summary>Shown behind the saw while it rolls.</summary>
    public required SceneObject sparks;

    readonly List<Sprite> _sprites = [];
    RoomController? _room;
    Routine? _roll;

    /// <summary>
    /// Where the saw began, in which direction, and in which life. It begins there again in a room that was left.
    /// </summary>
    Vector2 _start;
    SawDirection _defaultDirection;
    int? _startedLife;

    /// <summary>The redirector that it has reached last, and the point there at which it rests.</summary>
    SawRedirector? _lastRedirector;
    Vector2 _lastTurn;

    /// <summary>The plate to which it is on its way.</summary>
    SawTrack? _ahead;
    DangerPath? _path;

    /// <summary>The direction in which it has set out.</summary>
    Vector2 _way;

    /// <summary>False from the moment in which a redirector is reached until the saw sets out again.</summary>
    bool _isRolling;

    bool IsAwake => TrapCombatState.IsActiveCombat(_room);
    TrapLook Look => field ??= Object.Need<TrapLook>();
    Shape Blade => field ??= Object.Need<Shape>();

    /// <summary>Called by the redirector that the saw has reached.</summary>
    public void ChangeDirection(SawDirection newDir, Vector2 waitPosition, SawRedirector sender)
    {
        if (
            newDir == InitialDirection
            || sender == _lastRedirector && Vector2.Distance(Object.Position, _lastTurn) <= LeastWayBetweenTurns
        )
            return;
        _lastRedirector = sender;
        _lastTurn = waitPosition;
        InitialDirection = newDir;
        _isRolling = false;
    }

    protected override void Created()
    {
        _defaultDirection = InitialDirection;
        Object.GetAllInChildren(_sprites, alsoInactive: true);
        Blade.ContactBegan += Touch;
    }

    /// <summary>
    /// When the hero comes back, the saw begins its round again. Going on from where it was, it would leave its track.
    /// </summary>
    protected override void Enabled()
    {
        if (_startedLife == Life)
            Object.Position = _start;
        InitialDirection = _defaultDirection;
        _lastRedirector = null;
        _lastTurn = default;
        Blade.IsOn = true;
    }

    protected override void Started()
    {
        _startedLife = Life;
        _start = Object.Position;
        _room = Object.GetInParents<RoomController>(alsoInactive: true);
    }

    protected override void Update()
    {
        if (_room is { } room && _roll is not { HasEnded: false })
            _roll = Run(Co_Roll(room));
        bool isAwake = IsAwake;
        _ahead?.Light(isAwake);
        if (!isAwake)
            _path?.Clear();
        sparks.IsOn = isAwake && _isRolling;
        int order = sortOrder.InRow((int)MathF.Round(Object.Position.Y));
        foreach (Sprite sprite in _sprites)
            sprite.order = order;
    }

    void Touch(Shape other)
    {
        if (
            !IsAwake
            || other.Object.GetInParents<IDamageable>() is not { IsHittable: true, IsImmortal: false } victim
            || StraightWay.Spares(victim, Object.Position, _way)
        )
            return;
        victim.TakeDamage(
            TrapHit.On(victim) with
            {
                Attacker = Object,
                HitPoint = new(Game.Contacts.ClosestPoint(other, Object.Position), 0),
            }
        );
    }

    IEnumerator Co_Roll(RoomController room)
    {
        CombatClock clock = room.Combat;
        LookAhead(SawTrack.Ahead(room, Object.Position, InitialDirection));
        while (true)
        {
            SetOut();
            while (_isRolling)
            {
                yield return null;
                if (_isRolling && IsAwake)
                    Roll();
            }
            // A redirector was touched. The saw rolls on to its middle.
            while (Vector2.Distance(Object.Position, _lastTurn) > NearEnough)
            {
                if (IsAwake)
                    Approach(_lastTurn);
                yield return null;
            }
            Halt();
            double end = clock.Time + restSeconds;
            while (!clock.IsOver(end - warningSeconds))
                yield return null;
            Look.Warn();
            LookAhead(_lastRedirector!.Object.Get<SawTrack>()?.Next); // Not null: the saw stands on it.
            while (!clock.IsOver(end))
            {
                if (IsAwake)
                    _path?.Redden((float)(clock.Time - end) * speed);
                yield return null;
            }
            Blade.IsOn = true;
        }
    }

    void Roll()
    {
        Object.Position += _way * speed * Clock.Delta;
        _path?.Redden(Object.Position);
    }

    void SetOut()
    {
        _way = InitialDirection.ToVector();
        sparks.LocalScale = new(_way.X < 0 ? -1 : 1, 1);
        Look.Strike();
        _isRolling = true;
    }

    /// <summary>Puts the saw to rest. Until it sets out again it hurts nobody.</summary>
    void Halt()
    {
        Object.Position = _lastTurn;
        LookAhead(null);
        Look.Sleep();
        Blade.IsOn = false;
    }

    void Approach(Vector2 place)
    {
        Vector2 way = place - Object.Position;
        Object.Position += way * Math.Min(1, speed * Clock.Delta / way.Length());
    }

    /// <param name="plate">Null while the saw rests.</param>
    void LookAhead(SawTrack? plate)
    {
        _ahead?.Light(false);
        _ahead = plate;
        _path = PathTo(plate);
    }

    DangerPath? PathTo(SawTrack? plate)
    {
        if (plate is null || GridRepository.Instance.CellAt(Object.Position) is not { } from)
            return null;
        Vector2 way = InitialDirection.ToVector(),
            rail = plate.Object.Position - Object.Position;
        return new(
            from,
            new((int)MathF.Round(way.X), (int)MathF.Round(way.Y)),
            speed,
            first: 0,
            last: (int)MathF.Round(Math.Max(Math.Abs(rail.X), Math.Abs(rail.Y)))
        );
    }
}
