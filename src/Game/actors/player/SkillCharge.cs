using Engine;

/// <summary>
/// The charge of the skill, counted in stages: 1.5 is a full first stage and half of the second. It grows with the time
/// for which a press is held. To that comes what steps and blows have gained before, if the hero has bonuses for them.
/// </summary>
/// <remarks>
/// Each charge has one of these ends, and whatever ends it calls that:
/// <list type="bullet">
/// <item><see cref="LetGo"/>, and then <see cref="Release"/> in the next step: he uses the skill.</item>
/// <item>
/// <see cref="BreakOff"/>: it was let go too early, something else comes first, or has stopped him. What he has gained
/// before is left.
/// </item>
/// <item><see cref="Forget"/>: play was interrupted. Nothing is left.</item>
/// </list>
/// </remarks>
public sealed class SkillCharge(Player hero)
{
    /// <summary>
    /// How many full stages were shown last, and whether the player was told that the charge is complete.
    /// </summary>
    int _stage;
    bool _isFull;

    // Game times.
    double _heldSince,
        _nextTick;

    /// <summary>Game time at which this hold completed a stage; null for none.</summary>
    double? _stageFullAt;

    /// <summary>
    /// What steps and blows have gained, what a hold has earned that was let go, and the charge that listeners were
    /// told last.
    /// </summary>
    float _gained,
        _letGo,
        _told;

    /// <summary>Told with the charge before, now and at most.</summary>
    public event Action<float, float, int>? Increased;

    public bool IsHeld { get; private set; }

    public float StageSeconds =>
        hero.AttributeSystem.Tuning.ChargeFixedUnitTimeSeconds is > 0 and var own ? own : hero.ChargeTime;

    public int MostStages => hero.ChargeStages;

    public float Total => _gained + (IsHeld ? (float)((hero.Clock.Time - _heldSince) / StageSeconds) : _letGo);

    /// <summary>The attack that the hero would let go now; the first one also before it is charged.</summary>
    public AttackData? Attack => hero.GetChargeAttack(WholeStages(Total));

    public bool CanBeReleased => IsHeld && WholeStages(Total) > 0;

    /// <summary>Whether the hero has got something of this hold already: a skill that he can use, or blows.</summary>
    public bool IsOfUse => CanBeReleased && hero.HasWhatSkillNeeds || hero.IsHoldChannelActive;

    /// <summary>Whether the hero charges, or strikes in place of that. Also while a skill waits to be used.</summary>
    bool IsUnderWay => hero.CurrentState == CharacterState.Casting || hero.IsHoldChannelActive;

    /// <summary>Adds to the charge, also while no press is held.</summary>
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

    public void GainSeconds(float seconds) => Gain(seconds / StageSeconds);

    /// <summary>Begins a hold, if the hero can charge now.</summary>
    public void Begin()
    {
        hero.StartCasting();
        IsHeld = IsUnderWay;
        if (!IsHeld)
            return;
        _heldSince = hero.Clock.Time;
        _stageFullAt = null;
        CountFrom(_gained);
        if (_gained <= 0)
            hero.UpdateChargeBar(0, 1);
        _nextTick = 0;
    }

    /// <summary>Called in each step.</summary>
    public void GoOn()
    {
        if (IsUnderWay)
        {
            Show(Total);
            Tick();
        }
        // Something has stopped the hero, such as a stun. If the press is still held once he is free, it begins anew.
        else
            BreakOff();
    }

    /// <summary>The press is over. Its charge stays for <see cref="Release"/>.</summary>
    public void LetGo() => (_letGo, IsHeld) = (Total - _gained, false);

    /// <summary>Uses the skill, with all that the charge has earned.</summary>
    public void Release()
    {
        HapticManager.Play(HapticType.SkillRelease);
        Game.Own<HeroBlows>().Note();
        int stage = Math.Min(WholeStages(Total), MostStages);
        CountFrom(0);
        hero.MarkPendingPerfectCharge(IsPerfect());
        hero.PerformSkillActionFromCasting(
            hero.GetChargeAttack(stage),
            hero.AttackSystem.onActiveSkillComplete,
            null,
            stage
        );
        // A warrior is on his dash now, and the light goes with him.
        ShowGained(endsLight: false);
    }

    /// <summary>
    /// Lets the hero stop charging, or forgets the skill that waits to be used. Only what steps and blows have gained
    /// is left. Nothing happens to a hero who doesn't charge.
    /// </summary>
    public void BreakOff() => EndWith(_gained);

    /// <summary>
    /// Takes away also what steps and blows have gained. Whatever stops the hero from outside, such as a pause or ice,
    /// costs him that.
    /// </summary>
    public void Forget() => EndWith(0);

    /// <summary>Shows only what steps and blows have gained, and no bar if that is nothing.</summary>
    /// <param name="endsLight">Whether the light goes out, too, unless that is enough for the skill.</param>
    public void ShowGained(bool endsLight)
    {
        hero.chargeBar.Hide();
        bool isShown = _gained > 0 && hero.UsesActiveSkillChargeBar;
        if (isShown)
            FillBar(_gained);
        if (endsLight && !(isShown && WholeStages(_gained) > 0))
            hero.HideChargeReadyFx();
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

    void GainByStep(Character mover, Grid reached) =>
        GainSeconds(hero.AttributeSystem.Tuning.ChargeGaugePassiveGainSeconds);

    void GainByHit(IDamageable? target, DamageInfo hit) =>
        GainSeconds(hero.AttributeSystem.Tuning.ChargeGaugePassiveGainSeconds);

    /// <summary>Ends the charge without the skill. So much is left, and in view.</summary>
    void EndWith(float gained)
    {
        IsHeld = false;
        CountFrom(gained);
        // A hero who stops charging shows by himself what is left.
        if (IsUnderWay)
            hero.CancelCasting();
        else
            ShowGained(endsLight: true);
    }

    /// <summary>
    /// Only that is left, and nothing of a hold: whatever it filled and told comes anew with the next one. Blessings
    /// wait for that. Call it before the hero does anything, since he shows what is left.
    /// </summary>
    void CountFrom(float gained)
    {
        _gained = _told = gained;
        _letGo = 0;
        _stage = WholeStages(gained);
        _isFull = false;
    }

    void Show(float total)
    {
        int most = MostStages;
        total = Math.Min(total, most);
        TellIncrease(total, most);
        int whole = WholeStages(total);
        if (whole > _stage)
        {
            hero.OneShotChargeEffect();
            if (IsHeld)
                _stageFullAt = hero.Clock.Time;
        }
        if (!IsHeld)
            hero.ShowPassiveChargeBar();
        FillBar(total);
        _stage = whole;
        bool wasFull = _isFull;
        _isFull = whole >= most;
        if (_isFull && !wasFull)
            hero.CompleteChargeBar(most);
    }

    void FillBar(float total)
    {
        int most = MostStages,
            whole = WholeStages(total);
        hero.UpdateChargeBar(whole >= most ? 1 : total - whole, Math.Min(whole + 1, most));
    }

    void TellIncrease(float current, int most)
    {
        if (_told >= current)
            return;
        float before = _told;
        _told = current;
        Increased?.Invoke(before, current, most);
    }

    /// <summary>
    /// The stages that are full. Gains are added up, so that three thirds of a stage may come out a little too small.
    /// </summary>
    static int WholeStages(float charge) => (int)(charge + Clock.Slack);

    /// <summary>Whether the charge was let go in the moment after a stage was full.</summary>
    bool IsPerfect() =>
        hero.AttributeSystem.Tuning is { PerfectChargeDamageBonus: > 0, PerfectChargeWindowSeconds: > 0 and var window }
        && _stageFullAt is { } full
        && hero.Clock.Time - full <= window + Clock.Slack;

    /// <summary>The device ticks, quicker and quicker until the first stage is full.</summary>
    void Tick()
    {
        const float Slowest = 0.18f,
            Quickest = 0.05f;
        if (!hero.Clock.IsOver(_nextTick))
            return;
        HapticManager.Play(HapticType.Selection);
        float part = (float)((hero.Clock.Time - _heldSince) / StageSeconds);
        _nextTick = hero.Clock.Time + float.Lerp(Slowest, Quickest, Math.Min(part, 1));
    }
}
