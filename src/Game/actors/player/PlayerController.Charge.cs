/*
 * Turns a held press into a charge counted in stages and spends it on the skill. The total is a
 * passive share, gained from steps and normal hits, plus the time held divided by the length of a
 * stage. Charge starts the hold once the press has lasted long enough and then feeds the total to
 * ApplyChargeProgressState, where passive gains arrive too, so that level, bar and event stay in
 * step. ReleaseSkill picks the attack by level and empties the charge, StopCharging loses only the
 * held part, and ForgetCharge drops both parts.
 */
using Engine;

/// <summary>
/// The charge of the skill, in stages. A part of it may have come by itself, from steps and blows, before anything was
/// held.
/// </summary>
public partial class PlayerController
{
    const float CHARGE_TIME_MIN_FALLBACK = 0.1f,
        UsualChargeTime = 0.5f,
        TooShort = 0.001f;

    bool _isCharging,
        _isMaxChargeCompleted;
    /// <summary>
    /// Whole stages reached at the last update; a rise above it is what counts as completing a
    /// stage.
    /// </summary>
    int _currentChargeLevel;
    double _chargeStartTime;

    /// <summary>Game time at which this hold completed a stage; null for none.</summary>
    double? _lastChargeStageCompletedTime;
    /// <summary>
    /// Both are in stages, not seconds. The second is the value last told to listeners, from which
    /// the next rise is measured.
    /// </summary>
    float _passiveChargeProgress,
        _lastNotifiedChargeProgress;
    bool _hearsHero;
    double _nextTick;

    /// <summary>The charge before, now and at most, in stages.</summary>
    public event Action<float, float, int>? OnChargeProgressIncreased;

    public bool isCharging => _isCharging;

    /// <summary>Seconds of a stage.</summary>
    public float MinSkillCastingTime
    {
        get
        {
            // Whichever source is used, the result stays above TooShort, because progress is
            // divided by it. A fixed time of 0.0005 gives 0.5, and a hero's charge time of 0 gives
            // 0.1.
            AttributeSystem stats = Hero.AttributeSystem;
            if (stats.ChargeFixedUnitTimeSeconds > 0)
                return stats.ChargeFixedUnitTimeSeconds > TooShort ? stats.ChargeFixedUnitTimeSeconds : UsualChargeTime;
            return Hero.ChargeTime > TooShort ? Hero.ChargeTime : CHARGE_TIME_MIN_FALLBACK;
        }
    }

    /// <summary>
    /// With a passive share of 0.4 and 0.3 seconds held at 0.5 seconds a stage, this is 0.4 + 0.6 =
    /// 1. It isn't capped here; ApplyChargeProgressState does that.
    /// </summary>
    public float CurrentTotalChargeProgress =>
        _passiveChargeProgress + (_isCharging ? (float)((Clock.Time - _chargeStartTime) / MinSkillCastingTime) : 0);

    /// <summary>
    /// At least 1, since a negative bonus counts as none. Two extra attacks and a bonus of 1 make
    /// 4.
    /// </summary>
    public int GetMaxChargeLevel() =>
        Hero.extraChargeAttacks.Count + 1 + Math.Max(Hero.AttributeSystem.ChargeStageExtraCount, 0);

    /// <summary>
    /// One full stage is enough, even if more could be charged.
    /// </summary>
    public bool IsChargeSkillReadyToRelease() =>
        _isCharging && (_isMaxChargeCompleted || CurrentTotalChargeProgress >= 1 - Same);

    public void AddChargeProgressSeconds(float seconds)
    {
        if (seconds > 0)
            AddChargeProgress(seconds / MinSkillCastingTime);
    }

    public void AddChargeProgress(float progressDelta)
    {
        int most = GetMaxChargeLevel();
        if (progressDelta <= 0 || !CanAccumulateChargeGauge() || _passiveChargeProgress >= most)
            return;
        // Only the passive share is capped here: 0.8 + 0.5 becomes 1 if there is one stage. During
        // a hold the gain adds to the held time and may complete a stage.
        _passiveChargeProgress = Math.Min(_passiveChargeProgress + progressDelta, most);
        ApplyChargeProgressState(Hero, CurrentTotalChargeProgress);
    }

    /// <summary>Times add up to a little less than they should.</summary>
    const float Same = 0.0001f;

    void Charge(Player hero)
    {
        if (
            _pressedAt is { } since
            && !_isCharging
            && Clock.IsOver(since + HOLD_THRESHOLD)
            && hero.IsActionEnable()
            && TutorialManager.Instance.IsHoldInputAllowedInTutorial
            && !KarmaManager.Instance.RefusesActiveSkill(hero)
        )
            BeginCharge(hero);
        if (!_isCharging)
            return;
        // Also reached in the call that began the charge, so stages filled beforehand show at
        // once.
        if (hero.CurrentState == CharacterState.Casting || hero.IsHoldChannelActive)
        {
            ApplyChargeProgressState(hero, CurrentTotalChargeProgress);
            Tick();
        }
        // Stunned, for instance. It begins anew when the hero is free and the press is still held.
        else
            StopCharging(hero);
    }

    void BeginCharge(Player hero)
    {
        hero.Direction = _pressDirection == Direction.Common ? hero.Direction : _pressDirection;
        hero.StartCasting();
        // StartCasting may leave the hero in neither state. Then nothing has begun, and the next
        // call of Charge tries again while the press lasts.
        _isCharging = hero.CurrentState == CharacterState.Casting || hero.IsHoldChannelActive;
        if (!_isCharging)
            return;
        _bufferedIntent = null;
        (_chargeStartTime, _lastChargeStageCompletedTime) = (Clock.Time, null);
        // Starts from the stages already full, so that a share of 1.3 doesn't set off the effect
        // for stage 1 again or count as a stage completed by this hold.
        _currentChargeLevel = (int)_passiveChargeProgress;
        // Full already, perhaps: the hero is told in this same step.
        _isMaxChargeCompleted = false;
        if (_passiveChargeProgress <= 0)
            hero.UpdateChargeBar(0, 1);
        // Lets the first tick come without the wait left from an earlier hold.
        _nextTick = 0;
    }

    void StopCharging(Player hero)
    {
        (_isCharging, _isMaxChargeCompleted) = (false, false);
        _currentChargeLevel = (int)_passiveChargeProgress;
        // Back to the passive share, or the next hold would raise no event until it had passed the
        // point where this one stopped.
        _lastNotifiedChargeProgress = _passiveChargeProgress;
        hero.HideChargeBar(true);
    }

    void ReleaseSkill(Player hero)
    {
        HapticManager.Play(HapticType.SkillRelease);
        Game.Own<RestingHands>().Strike();
        // Read before the reset below. A level of 0 still gives the attack of stage 1, and a
        // maximum that has fallen lowers the level.
        int level = Math.Min(Math.Max(_currentChargeLevel, 1), GetMaxChargeLevel());
        hero.MarkPendingPerfectCharge(IsPerfectChargeRelease());
        hero.PerformSkillActionFromCasting(
            hero.GetChargeAttack(level),
            hero.AttackSystem.onActiveSkillComplete,
            null,
            level
        );
        // Only then: heroes answer to a charge that comes to nothing.
        if (hero.CurrentState == CharacterState.Casting)
            hero.CancelCasting();
        hero.HideChargeBar(false);
        (_passiveChargeProgress, _lastNotifiedChargeProgress, _currentChargeLevel, _isMaxChargeCompleted) = (
            0,
            0,
            0,
            false
        );
    }

    /// <summary>
    /// Unlike StopCharging, this loses the passive share too, and it leaves the bar as it is.
    /// </summary>
    void ForgetCharge()
    {
        (_isCharging, _isMaxChargeCompleted, _currentChargeLevel, _lastChargeStageCompletedTime) = (
            false,
            false,
            0,
            null
        );
        _passiveChargeProgress = _lastNotifiedChargeProgress = 0;
    }

    void ApplyChargeProgressState(Player hero, float total)
    {
        int most = GetMaxChargeLevel();
        total = Math.Clamp(total, 0, most);
        RaiseChargeProgressIncreased(total, most);
        // The small addition makes 0.99995 count as 1 stage. The bar's part is then slightly
        // negative, hence its lower limit of 0 below.
        int whole = Math.Min((int)(total + Same), most);
        // Several stages gained in one call give a single effect. The time is noted only during a
        // hold, so a stage filled passively before it opens no window for a perfect release.
        if (whole > _currentChargeLevel)
        {
            hero.OneShotChargeEffect();
            if (_isCharging)
                _lastChargeStageCompletedTime = Clock.Time;
        }
        if (!_isCharging)
            hero.ShowPassiveChargeBar();
        // A total of 1.4 out of 3 shows 0.4 of stage 2; a total of 3 shows a full bar at stage 3,
        // not an empty stage 4.
        hero.UpdateChargeBar(whole >= most ? 1 : Math.Max(0, total - whole), Math.Min(whole + 1, most));
        _currentChargeLevel = whole;
        // Keeps the bar's completion to the moment of becoming full, not every update after it.
        bool wasFull = _isMaxChargeCompleted;
        _isMaxChargeCompleted = whole >= most;
        if (_isMaxChargeCompleted && !wasFull)
            hero.CompleteChargeBar(most);
    }

    void RaiseChargeProgressIncreased(float current, int most)
    {
        if (_lastNotifiedChargeProgress >= current)
            return;
        float before = _lastNotifiedChargeProgress;
        // Stored before the event, so that a listener who adds charge itself raises only the
        // further rise.
        _lastNotifiedChargeProgress = current;
        OnChargeProgressIncreased?.Invoke(before, current, most);
    }

    /// <summary>Let go in the moment after a stage was full.</summary>
    bool IsPerfectChargeRelease() =>
        Hero.AttributeSystem is { PerfectChargeDamageBonus: > 0, PerfectChargeWindowSeconds: > 0 } stats
        && _lastChargeStageCompletedTime is { } full
        && Clock.Time - full <= stats.PerfectChargeWindowSeconds + Same;

    bool CanAccumulateChargeGauge() =>
        Hero is { IsDie: false, UsesActiveSkillChargeBar: true } && !KarmaManager.Instance.IsActiveSkillUseBlocked;

    void ListenToCharge()
    {
        // A second subscription would count each step and hit twice.
        if (_hearsHero)
            return;
        _hearsHero = true;
        Hero.MoveSystem.OnMoveEnd += GainByStep;
        Hero.AttackSystem.onNormalAttackHit += GainByHit;
    }

    void StopListeningToCharge()
    {
        _hearsHero = false;
        Hero.MoveSystem.OnMoveEnd -= GainByStep;
        Hero.AttackSystem.onNormalAttackHit -= GainByHit;
    }

    void GainByStep(Character mover, Grid reached) => GainByItself();

    void GainByHit(IDamageable? target, DamageInfo hit) => GainByItself();

    void GainByItself()
    {
        // Seconds become stages by the current stage length: 0.25 seconds at 0.5 a stage is half a
        // stage.
        if (Hero.AttributeSystem is { ChargeGaugePassiveGainSeconds: > 0 } stats)
            AddChargeProgressSeconds(stats.ChargeGaugePassiveGainSeconds);
    }

    /// <summary>
    /// The device ticks, quicker and quicker until the first stage is full. Not a routine: each of its waits would
    /// leave garbage.
    /// </summary>
    void Tick()
    {
        const float Slowest = 0.18f,
            Quickest = 0.05f;
        if (!Clock.IsOver(_nextTick))
            return;
        HapticManager.Play(HapticType.Selection);
        // Counts the held time alone, without the passive share. Halfway through a stage's time
        // the wait is 0.115 seconds; from its end on it stays at 0.05.
        float part = (float)((Clock.Time - _chargeStartTime) / MinSkillCastingTime);
        _nextTick = Clock.Time + float.Lerp(Slowest, Quickest, Math.Clamp(part, 0, 1));
    }
}
