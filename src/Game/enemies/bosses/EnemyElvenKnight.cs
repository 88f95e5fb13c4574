using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// His vines hold the hero. Each press of the direction that they show loosens them, and whoever is too slow is hurt.
/// </summary>
public sealed class EnemyElvenKnight : EnemyBoss
{
    const string ArrowName = "Arrow";
    static readonly IReadOnlyList<Direction> CardinalDirections =
    [
        Direction.Up,
        Direction.Down,
        Direction.Left,
        Direction.Right,
    ];

    public required AttackData vineBindAttack;

    /// <summary>Left out, he is only rooted.</summary>
    public ConditionData? vineBindCondition;

    /// <summary>The sign that shows the direction. Its <c>Arrow</c> points down.</summary>
    public required Template vineDirectionPrefab;

    /// <summary>Seen on the hero at each right press.</summary>
    public required Template chargePointPrefab;
    public int requiredSuccessCount = 5;
    public float bindDurationSeconds = 5,
        vineDirectionPopDuration = 0.18f;

    /// <summary>How much a hero is hurt who was too slow, as a multiple of the knight's attack.</summary>
    public float failDamageRate = 1;

    /// <summary>Where the sign is drawn for the way down, seen from the hero. It is turned for the others.</summary>
    public Vector2 vineDirectionLocalOffset = new(0, -1);

    readonly object _vines = new();
    readonly Queue<Direction> _presses = new();
    Routine? _bind;
    Ref<SceneObject> _sign;
    Vector2 _signPlace;
    int _successes;

    /// <summary>Null while he binds nobody.</summary>
    public Direction? RequiredDirection { get; private set; }

    public override void OnAttackTiming()
    {
        if (AttackInHand != vineBindAttack)
            base.OnAttackTiming();
        else if (++attackTimingIndex == 1)
            Bind();
    }

    protected override void HandleDeath()
    {
        // Before the room is won: from then on the end of the run may hold the hero, and this would free him.
        _bind?.Stop();
        base.HandleDeath();
    }

    protected override void Disabled()
    {
        _bind?.Stop();
        base.Disabled();
    }

    void Bind()
    {
        if (GameManager.Instance.ActivePlayer is not { IsDie: false, ConditionHandler: var conditions } hero)
            return;
        PlayBossPatternSfx("ElvenKnight.vineBind.cast");
        _bind?.Stop();
        _bind = Run(Co_Bind(hero, conditions));
    }

    IEnumerator Co_Bind(Player hero, ConditionHandler conditions)
    {
        InputDirection keys = Game.Of<PlayerInputAction>().Move;
        if (vineBindCondition is not null)
            conditions.AddEffect(vineBindCondition, this, _vines, 0);
        else
            conditions.AddEffect(StatusType.Root, 0, this, _vines);
        hero.thisController.SetExternalInputLock(true);
        VirtualController.OnVirtualMoveStart += Press;
        keys.Began += Press;
        try
        {
            yield return Co_Struggle(hero);
            if (_successes >= requiredSuccessCount)
                PlayBossPatternSfx("ElvenKnight.vineBind.escape");
            else if (hero is { IsAlive: true, IsDie: false })
                Punish(hero);
            RemoveSign();
            conditions.RemoveEffectsByOwner(_vines);
            // The last press must not also be a step.
            yield return null;
        }
        finally
        {
            VirtualController.OnVirtualMoveStart -= Press;
            keys.Began -= Press;
            _presses.Clear();
            RemoveSign();
            conditions.RemoveEffectsByOwner(_vines);
            if (hero is { IsAlive: true, thisController: var controller })
            {
                controller.SetExternalInputLock(false);
                controller.FlushInputsAndActions();
            }
        }
    }

    /// <summary>Ends when he is free, when his time is over, or when he has fallen.</summary>
    IEnumerator Co_Struggle(Player hero)
    {
        _successes = 0;
        Ask(hero);
        float left = bindDurationSeconds;
        while (left > 0 && _successes < requiredSuccessCount && hero is { IsAlive: true, IsDie: false })
        {
            // Presses of such a moment are meant for whatever has stopped the play.
            if (GameManager.Instance.InGamePlayPauseCheck())
                _presses.Clear();
            else
            {
                if (_presses.TryDequeue(out Direction pressed) && pressed == RequiredDirection && Loosen(hero))
                    yield break;
                left -= Clock.Delta;
            }
            yield return null;
            // A blow can push even a bound hero.
            if (_sign.Now is { } sign && hero.IsAlive)
                sign.Position = hero.Object.Position + _signPlace;
        }
    }

    /// <summary>True when he is free.</summary>
    bool Loosen(Player hero)
    {
        _successes++;
        PlayBossPatternSfx("ElvenKnight.vineBind.input");
        Pool.Get(chargePointPrefab, hero.Object.Position);
        hero.thisController.FlushInputsAndActions();
        if (_successes >= requiredSuccessCount)
            return true;
        Ask(hero);
        return false;
    }

    void Punish(Player hero)
    {
        PlayBossPatternSfx("ElvenKnight.vineBind.fail");
        hero.HealthSystem.TakeDamage(
            new DamageInfo
            {
                DamageAmount = Math.Max(1, (int)MathF.Round(AttackDamage * failDamageRate, MidpointRounding.ToEven)),
                Attacker = Object,
                Target = hero,
                HitPoint = new(hero.Object.Position, 0),
            }
        );
    }

    void Ask(Player hero)
    {
        Direction asked = Game.Of<IChance>().Pick(CardinalDirections);
        RequiredDirection = asked;
        if (_sign.Now is not { } sign)
            _sign = sign = Pool.Get(vineDirectionPrefab, hero.Object.Position);
        float angle = asked switch
        {
            Direction.Up => 180,
            Direction.Left => -90,
            Direction.Right => 90,
            _ => 0,
        };
        _signPlace = Vector2.Transform(vineDirectionLocalOffset, Matrix3x2.CreateRotation(angle * MathF.PI / 180));
        sign.Position = hero.Object.Position + _signPlace;
        sign.Find(ArrowName)!.LocalAngle = angle; // Without it nobody could know the way.
        Game.Tweens.Kill(sign);
        sign.LocalScale = default;
        sign.ScaleTo(1, vineDirectionPopDuration).With(Ease.OutBack);
    }

    void RemoveSign()
    {
        RequiredDirection = null;
        if (_sign.Now is { } sign)
        {
            Game.Tweens.Kill(sign);
            Pool.Return(sign);
        }
        _sign = default;
    }

    void Press(Direction direction)
    {
        if (direction != Direction.Common)
            _presses.Enqueue(direction);
    }

    void Press(Vector2 way) => Press(PlayerController.ConvertInputToDirection(way));
}
