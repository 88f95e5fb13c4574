using System.Collections;
using Engine;

/// <summary>
/// Shoots a revolver while a press is held, and each hit fills the gauge of her gatling. When it is full she winds the
/// gatling up and shoots with that until the gauge is empty.
/// </summary>
public sealed class PlayerSilvia : ChannellingPlayer, IGaugedHero
{
    /// <summary>
    /// The gatling is ready when it is full. Each hit adds to it, and each shot of the gatling costs some.
    /// </summary>
    public required int fullGauge,
        gaugePerHit,
        gaugePerShot;

    /// <summary>How often another shot follows at the third breakthrough, from 0 to 1.</summary>
    public required float breakthrough3ExtraShot;

    /// <summary>The seconds between a shot and the one that follows it.</summary>
    public required float breakthrough3ExtraShotDelay;

    /// <summary>How many times as much each hit adds at the last breakthrough.</summary>
    public required int breakthrough5Gain;
    public required List<OtherForm> gatlingForms;

    Routine? _windUp;
    Picture? _usualLook;
    int _gauge;

    /// <summary>The gatling is in use. It stays so until the gauge is empty, also between two presses.</summary>
    bool _isGatling;

    /// <summary>The gatling turns. It stops with the press, and has to be wound up again for the next one.</summary>
    bool _isWoundUp;

    /// <summary>What listeners were told last.</summary>
    bool _wasReady;

    public event Action? OnGunnerShoot;
    public event Action<float>? OnBlastCountChanged;
    public event Action<bool>? OnGatlingReadyChanged;

    public float BlastCountNormalized => (float)_gauge / fullGauge;
    public bool IsGatlingReady => _isGatling || _gauge >= fullGauge;

    /// <summary>Her gauge.</summary>
    public override IReadOnlyList<float> Gathered
    {
        get => _gauge > 0 ? [_gauge] : [];
        set => SetGauge(value is [var gauge, ..] ? (int)gauge : 0);
    }

    int GainPerHit => BreakthroughLevel >= 5 ? gaugePerHit * breakthrough5Gain : gaugePerHit;

    public override bool IsHoldChannelBasicAttack(AttackData? data) =>
        base.IsHoldChannelBasicAttack(data) || data == chargeAttack;

    public void ShowGauge(BattlePanelController panel)
    {
        GunnerGuageUI gauge = panel.gunnerGuageUI;
        LeaveGauge(panel);
        gauge.Object.IsOn = true;
        gauge.Initizlize();
        gauge.SetGauge(BlastCountNormalized);
        gauge.SetGatlingMode(IsGatlingReady);
        OnGunnerShoot += gauge.Shoot;
        OnBlastCountChanged += gauge.SetGauge;
        OnGatlingReadyChanged += gauge.SetGatlingMode;
    }

    public void LeaveGauge(BattlePanelController panel)
    {
        GunnerGuageUI gauge = panel.gunnerGuageUI;
        OnGunnerShoot -= gauge.Shoot;
        OnBlastCountChanged -= gauge.SetGauge;
        OnGatlingReadyChanged -= gauge.SetGatlingMode;
    }

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        EndGatling();
        SetGauge(preserveCombatVitals ? _gauge : 0);
    }

    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        EndGatling();
        SetGauge(0);
    }

    public override void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo)
    {
        base.OnAttackHit(attackData, target, damageInfo);
        bool isRevolver = attackData == normalAttack || attackData == GetHoldAttack();
        if (_isGatling || !isRevolver || target?.Faction != Faction.Enemy)
            return;
        SetGauge(_gauge + GainPerHit);
        if (IsGatlingReady && IsHolding && CurrentState == CharacterState.Attacking)
            StartWindUp();
    }

    public override string GetPassiveDescription(string format) => Fill(format, GainPerHit, 1, gaugePerShot);

    public override string GetActiveDescription(string format) =>
        Fill(format, PercentOf(holdAttack), fullGauge, WindUpSeconds(BreakthroughLevel), PercentOf(chargeAttack));

    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            1 => Fill(format, WindUpSeconds(level)),
            2 or 4 => Fill(format, PercentOfBreakthrough(level)),
            3 => Fill(format, Percent(breakthrough3ExtraShot)),
            5 => Fill(format, breakthrough5Gain),
            _ => format,
        };

    public override void Check(Template template, ContentCheck check)
    {
        base.Check(template, check);
        if (chargeAttack is null)
            check.Mistake("she needs a chargeAttack, which is the shot of her gatling");
    }

    protected override AttackData? PrepareShot()
    {
        if (!IsGatlingReady)
            return GetHoldAttack();
        if (_isWoundUp)
            return chargeAttack;
        StartWindUp();
        return null;
    }

    protected override void LetGo(AttackData attack)
    {
        base.LetGo(attack);
        if (IsHoldChannelBasicAttack(attack))
            OnGunnerShoot?.Invoke();
        if (BreakthroughLevel >= 3 && Game.Of<IChance>().Part() < breakthrough3ExtraShot)
            Run(Co_ExtraShot(attack));
        if (!_isGatling || attack != chargeAttack)
            return;
        SetGauge(_gauge - gaugePerShot);
        if (_gauge == 0)
            EndGatling();
    }

    protected override void StopHolding()
    {
        base.StopHolding();
        _windUp?.Stop();
        _isWoundUp = false;
    }

    void StartWindUp()
    {
        CancelCurrentActionAndIdle(false, false);
        _windUp = Run(Co_WindUp());
    }

    /// <summary>How long a hero of that breakthrough winds the gatling up.</summary>
    float WindUpSeconds(int breakthrough) =>
        MathF.Round(data.chargeTime * (breakthrough >= 1 ? 1 - PercentOfBreakthrough(1) / 100 : 1), 1);

    IEnumerator Co_WindUp()
    {
        CurrentState = CharacterState.Casting;
        Animate(CastingAnimID, true);
        ShowGatling(true);
        try
        {
            yield return Wait.Seconds(ChargeTime);
            _isGatling = _isWoundUp = true;
        }
        finally
        {
            Animate(CastingAnimID, false);
            ShowGatling(_isGatling);
            CurrentState = CharacterState.Idle;
        }
    }

    IEnumerator Co_ExtraShot(AttackData attack)
    {
        yield return Wait.Seconds(breakthrough3ExtraShotDelay);
        if (!IsDie)
            AttackSystem.GenerateAttack(attack, this);
    }

    void SetGauge(int gauge)
    {
        _gauge = Math.Clamp(gauge, 0, fullGauge);
        OnBlastCountChanged?.Invoke(BlastCountNormalized);
        TellReady();
    }

    void EndGatling()
    {
        _isGatling = _isWoundUp = false;
        ShowGatling(false);
        TellReady();
    }

    void ShowGatling(bool isShown)
    {
        _usualLook ??= Renderer.picture;
        Renderer.picture = isShown ? OtherForm.Of(gatlingForms, _usualLook) : _usualLook;
    }

    void TellReady()
    {
        if (_wasReady == IsGatlingReady)
            return;
        _wasReady = IsGatlingReady;
        OnGatlingReadyChanged?.Invoke(_wasReady);
    }
}
