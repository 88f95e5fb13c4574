using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A boss whose vines bind the hero. To free himself, the player presses the directions that a sign shows. If he is too
/// slow, the hero is hurt.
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

    /// <summary>Optional. Without it the hero is rooted.</summary>
    public ConditionData? vineBindCondition;

    /// <summary>The sign that shows the direction. Its <c>Arrow</c> is drawn pointing down.</summary>
    public required Template vineDirectionPrefab;

    /// <summary>Appears on the hero whenever the right direction is pressed.</summary>
    public required Template chargePointPrefab;
    public int requiredSuccessCount = 5;
    public float bindDurationSeconds = 5,
        vineDirectionPopDuration = 0.18f;

    /// <summary>How long he lets the hero be who has just got rid of the vines.</summary>
    public float breathSeconds = 0.4f;

    /// <summary>The damage to a hero who was too slow, as a multiple of the knight's attack.</summary>
    public float failDamageRate = 1;

    /// <summary>
    /// Where the sign for "down" appears, relative to the hero. For the other directions it is rotated around him.
    /// </summary>
    public Vector2 vineDirectionLocalOffset = new(0, -1);

    readonly object _vines = new();
    readonly Queue<Direction> _presses = new();
    Routine? _bind;
    Ref<SceneObject> _sign,
        _deadline;
    Vector2 _signPlace;
    Grid? _threatened;
    int _successes;

    /// <summary>Null while nobody is bound.</summary>
    public Direction? RequiredDirection { get; private set; }

    public override void OnAttackTiming()
    {
        if (AttackInHand != vineBindAttack)
            base.OnAttackTiming();
        else if (++attackTimingIndex == 1)
            Bind();
    }

    /// <summary>
    /// A bound hero can't step aside. So the knight only comes closer, and strikes once the vines are off.
    /// </summary>
    protected override bool IsHeldBack(AttackData attack) => RequiredDirection is not null || base.IsHeldBack(attack);

    protected override void HandleDeath()
    {
        // The hero is free at once, and not only when the body has gone.
        _bind?.Stop();
        base.HandleDeath();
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
        SteeredWays steered = Game.Own<SteeredWays>();
        if (vineBindCondition is not null)
            conditions.AddEffect(vineBindCondition, this, _vines, 0);
        else
            conditions.AddEffect(StatusType.Root, 0, this, _vines);
        hero.thisController.Lock(this);
        steered.Begun += Press;
        try
        {
            yield return Co_Struggle(hero);
            if (_successes >= requiredSuccessCount)
                PlayBossPatternSfx("ElvenKnight.vineBind.escape");
            else if (hero is { IsAlive: true, IsDie: false })
                Punish(hero);
            Release(conditions);
            // The next red must not look like a part of this one.
            aiMachine.SetWaitTimer(breathSeconds);
            // Waits a step, so that the last press doesn't also move the hero.
            yield return null;
        }
        finally
        {
            steered.Begun -= Press;
            _presses.Clear();
            // Once more, in case the bind was cut short.
            Release(conditions);
            if (hero is { IsAlive: true, thisController: var controller })
            {
                controller.Unlock(this);
                controller.FlushInputsAndActions();
            }
        }
    }

    /// <summary>Ends when the hero is free, when the time is over, or when he has died.</summary>
    IEnumerator Co_Struggle(Player hero)
    {
        _successes = 0;
        Ask(hero);
        float left = bindDurationSeconds;
        while (left > 0 && hero is { IsAlive: true, IsDie: false })
        {
            Threaten(hero, left);
            // While the game is paused, presses are meant for something else.
            if (GameManager.Instance.InGamePlayPauseCheck())
                _presses.Clear();
            else
            {
                if (_presses.TryDequeue(out Direction pressed) && pressed == RequiredDirection && Loosen(hero))
                    yield break;
                left -= Clock.Delta;
            }
            yield return null;
            // Even a bound hero can be pushed, so the sign follows him.
            if (_sign.Now is { } sign && hero.IsAlive)
                sign.Position = hero.Object.Position + _signPlace;
        }
    }

    /// <summary>Shows by the red under the hero how much time is left. It follows him when he is pushed.</summary>
    void Threaten(Player hero, float seconds)
    {
        if (hero.ThisGrid == _threatened)
            return;
        Pool.Return(_deadline.Now);
        _threatened = hero.ThisGrid;
        _deadline = DangerArea.Show(_threatened, seconds, isHeavy: IsHeavy(failDamageRate));
    }

    /// <summary>Counts a right press. True when the hero is free.</summary>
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
        sign.Find(ArrowName)!.LocalAngle = angle; // Without an arrow nobody would know what to press.
        Game.Tweens.Kill(sign);
        sign.LocalScale = default;
        sign.ScaleTo(1, vineDirectionPopDuration).With(Ease.OutBack);
    }

    void Release(ConditionHandler conditions)
    {
        RequiredDirection = null;
        if (_sign.Now is { } sign)
        {
            Game.Tweens.Kill(sign);
            Pool.Return(sign);
        }
        _sign = default;
        Pool.Return(_deadline.Now);
        (_deadline, _threatened) = (default, null);
        conditions.RemoveEffectsByOwner(_vines);
    }

    void Press(Direction direction)
    {
        if (direction != Direction.Common)
            _presses.Enqueue(direction);
    }
}
