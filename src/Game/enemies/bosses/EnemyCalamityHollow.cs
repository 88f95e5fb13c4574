using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// A boss who stands between six graves. While any of the skulls that he summons from them lives, each hit takes only 1
/// health from him. His thunder leaves holes in the floor. In the second half of the fight, each attack is followed by
/// another one on the cells that it has spared.
/// </summary>
public sealed class EnemyCalamityHollow : EnemyBoss, ICallsThunder
{
    const string Keys = "CalamityHollow.",
        CallingPose = "Recovery";
    const float SecondsBeforeSkulls = 15;

    public required AttackData skill1Attack,
        skill1AdditionalAttack,
        skill2Attack,
        skill2AdditionalAttack,
        skill3Attack,
        skill3AreaAttack,
        skill4Attack;

    /// <summary>Marks the cell on which a skull will appear.</summary>
    public required Template darkSkullSummonEffectPrefab;
    public float darkSkullSpawnDelaySeconds = 0.6f;

    readonly DarkSkulls _skulls;
    readonly List<Ref<ModuleExecutor>> _thunder = [];
    readonly List<Ref<SceneObject>> _redHoles = [];
    Routine? _second,
        _calling;
    bool _isRoomLeft;

    public EnemyCalamityHollow() => _skulls = new(this);

    /// <summary>True from the summoning of his skulls until the last one has died.</summary>
    public bool IsGuarded { get; private set; }

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        // The skulls are the point of this fight, so they come early instead of after a whole cooldown.
        if (AttackSystem.GetAttackInstance(skill4Attack) is { } skill)
            skill.LastAttackTime = Clock.Time + SecondsBeforeSkulls - skill4Attack.cooldown;
        return true;
    }

    /// <summary>
    /// He does nothing else while skulls guard him. Summoning them isn't an attack with an animation, but the callbacks
    /// are called as for any other.
    /// </summary>
    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    )
    {
        if (IsGuarded)
            return false;
        if (attackData != skill4Attack)
            return base.PerformAttackAction(attackData, onAttackStart, onAttackComplete, onAttackTiming);
        if (!IsActionEnable() || DarkSkulls.FindGraves(ThisGrid) is not { } graves || !TryUse(skill4Attack))
            return false;
        _second?.Stop();
        _calling = Run(Co_CallSkulls(graves, onAttackStart, onAttackComplete));
        return true;
    }

    public override void OnAttackTiming()
    {
        if (IsGuarded || AttackInHand is not { } attack)
            return;
        AttackData? second =
            attack == skill1Attack ? skill1AdditionalAttack
            : attack == skill2Attack ? skill2AdditionalAttack
            : null;
        bool isFollowed = attackTimingIndex == 0 && HealthSystem.HealthRatio <= SecondHalf;
        base.OnAttackTiming();
        if (second is null || !isFollowed)
            return;
        _second?.Stop();
        _second = Run(Co_StrikeAgain(second, attack.colliderData.SecondsToHit));
    }

    public override int GetFinalIncomingDamage(int damageAmount, DamageInfo info) =>
        IsGuarded && damageAmount > 0 ? 1 : base.GetFinalIncomingDamage(damageAmount, info);

    public override string GetBossPatternAttackSfxKey(AttackData attackData, string phase)
    {
        string? own =
            attackData == skill1Attack ? "skill1."
            : attackData == skill2Attack ? "skill2."
            : attackData == skill3Attack ? "skill3."
            : attackData == skill4Attack ? "skill4."
            : attackData == skill1AdditionalAttack ? "skill1.additional."
            : attackData == skill2AdditionalAttack ? "skill2.additional."
            : null;
        return own is null ? base.GetBossPatternAttackSfxKey(attackData, phase) : Keys + own + phase;
    }

    /// <summary>Called when his thunder has hit. It leaves a hole in the floor.</summary>
    public void OnSkill3Strike(AttackData attackData, Vector3 position)
    {
        // The hit itself may have ended the fight.
        if (attackData != skill3Attack || IsDie || !IsActive || _isRoomLeft)
            return;
        AttackSystem.CreateModuleExecutor(skill3AreaAttack, this, null, position, position);
        // Nothing about a hole says that it hurts, but everybody knows red.
        _redHoles.RemoveAll(static one => one.Now is null);
        Grid? cell = GridRepository.Instance.CellAt(position);
        bool isHeavy = IsHeavy(skill3AreaAttack.damageRate);
        if (DangerArea.Show(cell, 0, skill3AreaAttack.behaviorDuration, isHeavy) is { } red)
            _redHoles.Add(red);
        PlayBossPatternSfx(Keys + "skill3.strike", new(position.X, position.Y));
    }

    internal void SoundOfSkulls(string phase) => PlayBossPatternSfx(GetBossPatternAttackSfxKey(skill4Attack, phase));

    protected override void Enabled()
    {
        base.Enabled();
        _isRoomLeft = false;
        AttackSystem.OnModuleSpawned += WatchThunder;
        EventManager.Instance.OnRoomExit += Leave;
        BorderBlockadePartyRuntime.OnEnded += EndForGood;
    }

    protected override void Disabled()
    {
        AttackSystem.OnModuleSpawned -= WatchThunder;
        EventManager.Instance.OnRoomExit -= Leave;
        BorderBlockadePartyRuntime.OnEnded -= EndForGood;
        EndAll();
        base.Disabled();
    }

    protected override void Update()
    {
        base.Update();
        _skulls.Watch();
    }

    protected override void HandleDeath()
    {
        EndAll();
        base.HandleDeath();
    }

    IEnumerator Co_StrikeAgain(AttackData attack, float delay)
    {
        if (delay > 0)
            yield return Wait.Seconds(delay);
        if (IsDie)
            yield break;
        AttackSystem.GenerateAttack(attack, this);
        PlayBossPatternSfx(GetBossPatternAttackSfxKey(attack, "fire"));
    }

    IEnumerator Co_CallSkulls(Grid[] graves, Action? onStart, Action? onComplete)
    {
        IsGuarded = true;
        try
        {
            ResetColorInstant();
            SetLightingColorInstant(Color.White);
            Animate(CallingPose, true);
            SoundOfSkulls("start");
            onStart?.Invoke();
            yield return _skulls.Co_Rise(graves);
            while (_skulls.AreLeft)
                yield return null;
        }
        finally
        {
            _skulls.Clear();
            IsGuarded = false;
            SetLightingColorInstant(new Color(0, 0, 0));
            Animate(CallingPose, false);
            // The cooldown only starts now that the last skull has died.
            if (AttackSystem.GetAttackInstance(skill4Attack) is { } skill)
                skill.LastAttackTime = Clock.Time;
            onComplete?.Invoke();
        }
    }

    void WatchThunder(AttackInstance attack, ModuleExecutor module)
    {
        if (attack.Data != skill3Attack && attack.Data != skill3AreaAttack)
            return;
        _thunder.RemoveAll(static one => one.Now is null);
        if (IsDie || _isRoomLeft)
            module.DespawnWithoutEndEffects();
        else
            _thunder.Add(module);
    }

    void Leave(Room room)
    {
        if (Object.GetInParents<RoomController>(alsoInactive: true) is { } own && own.roomData != room)
            return;
        EndForGood();
    }

    void EndForGood()
    {
        _isRoomLeft = true;
        EndAll();
    }

    void EndAll()
    {
        foreach (Ref<ModuleExecutor> one in _thunder)
            one.Now?.DespawnWithoutEndEffects();
        _thunder.Clear();
        foreach (Ref<SceneObject> one in _redHoles)
            Pool.Return(one.Now);
        _redHoles.Clear();
        _second?.Stop();
        _calling?.Stop();
    }
}
