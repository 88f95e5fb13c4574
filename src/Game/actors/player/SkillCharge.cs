using Engine;

/// <summary>
/// The charge of the skill, in stages. A part of it may have come by itself, from steps and blows, before anything was
/// held.
/// </summary>
public sealed class SkillCharge(Player hero)
{
    int _stage;
    bool _isFull;
    double _heldSince,
        _nextTick;

    /// <summary>Game time at which this hold completed a stage; null for none.</summary>
    double? _stageFullAt;

    /// <summary>The charge that came by itself, and the charge that was told last.</summary>
    float _gained,
        _told;

    /// <summary>The charge before, now and at most, in stages.</summary>
    public event Action<float, float, int>? Increased;

    public bool IsHeld { get; private set; }

    public float StageSeconds =>
        hero.AttributeSystem.ChargeFixedUnitTimeSeconds is > 0 and var own ? own : hero.ChargeTime;

    public int MostStages => hero.ChargeStages;

    public float Total => _gained + (IsHeld ? (float)((hero.Clock.Time - _heldSince) / StageSeconds) : 0);

    public bool CanBeReleased => IsHeld && Total >= 1 - Clock.Slack;

    bool CanGoOn => hero.CurrentState == CharacterState.Casting || hero.IsHoldChannelActive;

    /// <summary>The charge grows by itself, without a press.</summary>
    public void Gain(float stages)
    {
        int most = MostStages;
        if (
            stages <= 0
            || hero.IsDie
            || !hero.UsesActiveSkillChargeBar
            || KarmaManager.Instance.IsActiveSkillUseBlocked
            || _gained >= most
        )
            return;
        _gained = Math.Min(_gained + stages, most);
        Show(Total);
    }

    public void GainSeconds(float seconds)
    {
        if (seconds > 0)
            Gain(seconds / StageSeconds);
    }

    /// <summary>False when the hero can't.</summary>
    public bool Begin()
    {
        hero.StartCasting();
        IsHeld = CanGoOn;
        if (!IsHeld)
            return false;
        _heldSince = hero.Clock.Time;
        _stageFullAt = null;
        _stage = (int)_gained;
        // Full already, perhaps: the hero is told in this same step.
        _isFull = false;
        if (_gained <= 0)
            hero.UpdateChargeBar(0, 1);
        _nextTick = 0;
        return true;
    }

    /// <summary>Called in each step.</summary>
    public void GoOn()
    {
        if (CanGoOn)
        {
            Show(Total);
            Tick();
            return;
        }
        // Stunned, for instance. It begins anew when the hero is free and the press is still held.
        IsHeld = false;
        _isFull = false;
        _stage = (int)_gained;
        TakeBack();
        hero.HideChargeBar(true);
    }

    /// <summary>The skill, with all that the charge has earned.</summary>
    public void Release()
    {
        HapticManager.Play(HapticType.SkillRelease);
        Game.Own<HeroBlows>().Strike();
        int stage = Math.Clamp(_stage, 1, MostStages);
        hero.MarkPendingPerfectCharge(IsPerfect());
        hero.PerformSkillActionFromCasting(
            hero.GetChargeAttack(stage),
            hero.AttackSystem.onActiveSkillComplete,
            null,
            stage
        );
        hero.HideChargeBar(false);
        _gained = 0;
        _told = 0;
        _stage = 0;
        _isFull = false;
    }

    /// <summary>The press is over.</summary>
    public void LetGo() => IsHeld = false;

    /// <summary>Let go too early: what was held doesn't count, and is told anew the next time.</summary>
    public void TakeBack() => _told = _gained;

    /// <summary>Forgets the stages of what the hero has kept up while a press was held.</summary>
    public void EndChannel()
    {
        _stage = 0;
        _isFull = false;
    }

    public void Forget()
    {
        IsHeld = false;
        _isFull = false;
        _stage = 0;
        _stageFullAt = null;
        _gained = _told = 0;
    }

    public void Listen()
    {
        hero.MoveSystem.OnMoveEnd += GainByStep;
        hero.AttackSystem.onNormalAttackHit += GainByHit;
    }

    public void StopListening()
    {
        hero.MoveSystem.OnMoveEnd -= GainByStep;
        hero.AttackSystem.onNormalAttackHit -= GainByHit;
    }

    void GainByStep(Character mover, Grid reached) => GainSeconds(hero.AttributeSystem.ChargeGaugePassiveGainSeconds);

    void GainByHit(IDamageable? target, DamageInfo hit) =>
        GainSeconds(hero.AttributeSystem.ChargeGaugePassiveGainSeconds);

    void Show(float total)
    {
        int most = MostStages;
        total = Math.Clamp(total, 0, most);
        TellIncrease(total, most);
        int whole = Math.Min((int)(total + Clock.Slack), most);
        if (whole > _stage)
        {
            hero.OneShotChargeEffect();
            if (IsHeld)
                _stageFullAt = hero.Clock.Time;
        }
        if (!IsHeld)
            hero.ShowPassiveChargeBar();
        hero.UpdateChargeBar(whole >= most ? 1 : Math.Max(0, total - whole), Math.Min(whole + 1, most));
        _stage = whole;
        bool wasFull = _isFull;
        _isFull = whole >= most;
        if (_isFull && !wasFull)
            hero.CompleteChargeBar(most);
    }

    void TellIncrease(float current, int most)
    {
        if (_told >= current)
            return;
        float before = _told;
        _told = current;
        Increased?.Invoke(before, current, most);
    }

    /// <summary>Let go in the moment after a stage was full.</summary>
    bool IsPerfect() =>
        hero.AttributeSystem is { PerfectChargeDamageBonus: > 0, PerfectChargeWindowSeconds: > 0 } stats
        && _stageFullAt is { } full
        && hero.Clock.Time - full <= stats.PerfectChargeWindowSeconds + Clock.Slack;

    /// <summary>
    /// The device ticks, quicker and quicker until the first stage is full. Not a routine: each of its waits would
    /// leave garbage.
    /// </summary>
    void Tick()
    {
        const float Slowest = 0.18f,
            Quickest = 0.05f;
        if (!hero.Clock.IsOver(_nextTick))
            return;
        HapticManager.Play(HapticType.Selection);
        float part = (float)((hero.Clock.Time - _heldSince) / StageSeconds);
        _nextTick = hero.Clock.Time + float.Lerp(Slowest, Quickest, Math.Clamp(part, 0, 1));
    }
}
