using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Each of her blows calls a spirit. Her skill sends all of them at the nearest foe, one after another.
/// </summary>
public sealed class PlayerShaman : Player
{
    /// <summary>
    /// How many seconds a nova is waited for beyond the spirit's longest flight, and at least in all.
    /// </summary>
    const float NovaSlack = 0.25f,
        ShortestNovaWait = 0.5f;

    public required SpiritSwarm spirits;

    /// <summary>How many spirits she can have, and how many from the third breakthrough on.</summary>
    public required int mostSpirits,
        breakthrough3Spirits;

    /// <summary>In cells to each side: they fly at nobody who stands farther away.</summary>
    public required int range;

    /// <summary>The part of the skill's damage that a spirit lacks, unless it is a strong one.</summary>
    public required float usualPenalty;

    /// <summary>From 0 to 1, as is the other chance.</summary>
    public float summonChanceOnNormalAttack = 1,
        breakthrough1StrongSpiritChance = 0.3f;
    public required AttackData breakthrough5StrongSpiritAreaAttack;

    /// <summary>In seconds.</summary>
    public float spiritChargeLaunchInterval = 0.05f;

    readonly HitWaves _blows = new();
    readonly object _novaSource = new();

    /// <summary>
    /// The strong spirits on their way that bring a nova instead of a hit: how strong it is, and until when it can
    /// come.
    /// </summary>
    readonly List<(float Strength, double Until)> _novas = [];
    Routine? _launch;

    /// <summary>The skill sends out spirits.</summary>
    public override bool HasWhatSkillNeeds => spirits.Count > 0;

    /// <summary>Her spirits.</summary>
    public override IReadOnlyList<float> Gathered
    {
        get => spirits.Strengths;
        set
        {
            spirits.Clear();
            foreach (float strength in value)
                spirits.Call(isStrong: strength < 0, Math.Abs(strength));
        }
    }

    Summoner Summoner => field ??= new(this, this);
    int MaxSpirits => BreakthroughLevel >= 3 ? breakthrough3Spirits : mostSpirits;

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        if (!preserveCombatVitals)
            ForgetSpirits();
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        _blows.Forget();
        AttackSystem.RegisterAttack(AttackType.Event, breakthrough5StrongSpiritAreaAttack);
        spirits.MakeRoom(MaxSpirits);
    }

    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        ForgetSpirits();
    }

    public override void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo)
    {
        base.OnAttackHit(attackData, target, damageInfo);
        if (attackData == chargeAttack)
            BringNovas(damageInfo);
        else if (
            IsNormalAttackData(attackData)
            && target is HealthSystem
            && _blows.TryCount(attackData, damageInfo.HitWaveSerial)
        )
            CallSpirit();
    }

    /// <summary>Without a foe to send spirits at, there is no skill either.</summary>
    public override void PerformSkillActionFromCasting(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        int chargeSkillLevel = 0
    )
    {
        if (attackData != chargeAttack || HasWhatSkillNeeds && NearestFoe() is not null)
            base.PerformSkillActionFromCasting(attackData, onAttackStart, onAttackComplete, chargeSkillLevel);
        else
            RefuseSkill();
    }

    public override string GetPassiveDescription(string format) =>
        Fill(format, Percent(summonChanceOnNormalAttack), MaxSpirits);

    public override string GetActiveDescription(string format) =>
        Fill(format, PercentOf(chargeAttack) * (1 - usualPenalty));

    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            // A strong one lacks nothing.
            1 => Fill(format, Percent(breakthrough1StrongSpiritChance), Percent(1 / (1 - usualPenalty) - 1)),
            2 or 4 => Fill(format, PercentOfBreakthrough(level)),
            3 => Fill(format, breakthrough3Spirits),
            5 => Fill(
                format,
                MathF.Ceiling(breakthrough5StrongSpiritAreaAttack.colliderData.colliderRange),
                PercentOf(breakthrough5StrongSpiritAreaAttack)
            ),
            _ => format,
        };

    protected override void LetGo(AttackData attack)
    {
        if (attack != chargeAttack)
        {
            base.LetGo(attack);
            return;
        }
        List<AttackModifier> bonuses = AttackSystem.InstanceFor(attack).ConsumeOneTimeModifiers() ?? [];
        if (NearestFoe() is not { } foe)
            return;
        _launch?.Stop();
        _launch = Run(Co_Launch(attack, foe, bonuses));
    }

    protected override void LateUpdate()
    {
        base.LateUpdate();
        // From the moment of release on they stay where they are, until their turn comes.
        if (_launch is { HasEnded: false } || activeMainAttack == chargeAttack)
            return;
        spirits.Move(CurrentState == CharacterState.Casting ? TimeInCurrentAction : null, ChargeTime, Renderer.order);
    }

    void CallSpirit()
    {
        if (spirits.Count >= MaxSpirits || Game.Of<IChance>().Part() > summonChanceOnNormalAttack)
            return;
        bool isStrong = BreakthroughLevel >= 1 && Game.Of<IChance>().Part() <= breakthrough1StrongSpiritChance;
        Summoner.BringAtOnce((strength, isDuplicate) => spirits.Call(isStrong, strength));
    }

    Character? NearestFoe()
    {
        List<Character> near = GridQuery.GetMatrixCharacters(ThisGrid, range + 1, static who =>
            CombatTargets.IsFoe(who.Object)
        );
        return near.MinBy(foe => Vector2.DistanceSquared(foe.Object.Position, Object.Position));
    }

    IEnumerator Co_Launch(AttackData attack, Character foe, List<AttackModifier> bonuses)
    {
        Ref<Character> meant = foe;
        List<int> places = spirits.TakenPlaces();
        Game.Of<IChance>().Shuffle(places);
        foreach (int place in places)
        {
            // Spirits that haven't set out stay.
            if (IsDie || meant.Now is not { } target || !CombatTargets.IsFoe(target.Object))
                yield break;
            Send(spirits.Take(place), attack, target, bonuses);
            if (place != places[^1])
                yield return Wait.Seconds(spiritChargeLaunchInterval);
        }
    }

    void Send(SpiritSwarm.Spirit spirit, AttackData attack, Character target, List<AttackModifier> bonuses)
    {
        bool bringsNova = spirit.IsStrong && BreakthroughLevel >= 5;
        if (bringsNova)
            _novas.Add((spirit.Strength, Clock.Time + Math.Max(ShortestNovaWait, attack.behaviorDuration + NovaSlack)));
        AttackSystem.Watch(
            attack,
            () =>
                Summoner.Send(
                    attack,
                    spirit.Strength,
                    new(spirit.Object.Position, 0),
                    new(target.ChildTransform.Position, 0),
                    target.Object,
                    spirit.IsStrong ? 0 : -usualPenalty,
                    bringsNova ? [.. bonuses, new(_novaSource, BonusType.PercentDamage, -1)] : bonuses,
                    this
                ),
            flight => Dress(flight, spirit.Figure.picture)
        );
    }

    static void Dress(ModuleExecutor flight, Picture? look)
    {
        flight.visual.Need<Sprite>().picture = look;
        // Flights are turned, and a spirit that flies to the right would be upside down.
        if (flight.direction.X > 0)
            flight.visual.LocalScale *= new Vector2(1, -1);
    }

    void BringNovas(DamageInfo hit)
    {
        if (_novas.Count == 0)
            return;
        // The first hit of any spirit lets all of them burst.
        List<(float Strength, double Until)> due = _novas.FindAll(nova => !Clock.IsOver(nova.Until));
        _novas.Clear();
        Vector3 place = GridRepository.Instance.GetGridAt(hit.HitPoint)?.vector3Pos ?? hit.HitPoint;
        foreach ((float strength, _) in due)
            AttackSystem.GenerateAttack(
                breakthrough5StrongSpiritAreaAttack,
                this,
                strength == 1 ? null : new(_novaSource, BonusType.PercentDamage, strength - 1),
                new([place])
            );
    }

    void ForgetSpirits()
    {
        _launch?.Stop();
        _novas.Clear();
        spirits.Clear();
    }
}
