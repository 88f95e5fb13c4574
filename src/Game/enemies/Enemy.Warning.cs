using Engine;

/// <summary>
/// Before each attack an enemy marks the cells that it will hit, and winds up. It then hits exactly the cells that it
/// has marked.
/// </summary>
public partial class Enemy
{
    /// <summary>How long the last part of the wind-up takes, which is played at full speed.</summary>
    const float StrikeSeconds = 0.07f;

    /// <summary>Speed never shortens a warning below this, or nobody could step aside in time.</summary>
    const float LeastWarningSeconds = 0.55f;

    /// <summary>A hit that takes this part of the hero's maximum health is marked as a heavy one.</summary>
    const float HeavyPart = 1 / 3f;

    readonly List<Ref<SceneObject>> _warnings = [];
    TargetingResult? _aim;
    Routine? _windUp;

    /// <summary>How many times faster it attacks than its kind usually does.</summary>
    float Haste => UsableVelocity(EffectiveAttackVelocity) / UsableVelocity(data.AttackSpeed);

    /// <summary>One of its attacks is marked with the skull of a heavy hit.</summary>
    internal bool HasHeavyBlow => attacks.Any(IsHeavy);

    /// <summary>Crouches and marks the cells that it will hit. Returns how long that takes.</summary>
    /// <param name="dashSeconds">How long the dash itself will take.</param>
    public float WarnOfDash(AttackData attack, float dashSeconds)
    {
        float seconds = WarningSeconds(attack);
        Animate(CharacterAnimID.DashReady, true);
        ChangeOutLineColorForEnemy(Color.White, new Color(1, 0, 0), seconds, restore: false);
        _aim = null;
        ShowDanger(attack, seconds, dashSeconds + (ClipOf(attack) is { } clip ? BlowAt(clip) : 0));
        return seconds;
    }

    public void EndCrouch() => Animate(CharacterAnimID.DashReady, false);

    /// <summary>Removes the marks, since the attack won't come.</summary>
    public void EndWarning()
    {
        foreach (Ref<SceneObject> warning in _warnings)
            Pool.Return(warning.Now);
        _warnings.Clear();
    }

    protected override float SecondsOf(AttackData attack) =>
        WindUpSeconds(attack) is > 0 and var windUp && ClipOf(attack) is { } clip
            ? windUp + (clip.Length - BlowAt(clip)) / UsableVelocity(EffectiveAttackVelocity)
            : base.SecondsOf(attack);

    protected virtual float WarningSeconds(AttackData attack) =>
        Math.Max(attack.warningSeconds / Haste, Math.Min(attack.warningSeconds, LeastWarningSeconds));

    protected override void ShowAttack(AttackData attack, float seconds)
    {
        base.ShowAttack(attack, seconds);
        PlayPatternSfx(attack, "start");
        _aim = FindCells(attack.targetingModule);
        if (WindUpSeconds(attack) is not (> 0 and var windUp) || ClipOf(attack) is not { } clip)
            return;
        ShowDanger(attack, windUp + FlightSeconds(attack), 0);
        // The clip is slowed down to fill the wind-up, and only its last part runs at the usual speed.
        float velocity = Animator.Speed,
            strike = Math.Min(StrikeSeconds, Math.Min(windUp, BlowAt(clip) / velocity) / 2);
        Animator.Speed = (BlowAt(clip) - strike * velocity) / (windUp - strike);
        _windUp = After(windUp - strike, () => Animator.Speed = velocity);
    }

    protected override TargetingResult? AimOf(AttackData attack) => _aim;

    protected override void LetGo(AttackData attack)
    {
        // The marks disappear by themselves, since a projectile may still be on its way.
        _warnings.Clear();
        base.LetGo(attack);
    }

    protected override void ClearAttackSequence()
    {
        base.ClearAttackSequence();
        _windUp?.Stop();
        _windUp = null;
        _aim = null;
        EndWarning();
    }

    void ShowDanger(AttackData attack, float seconds, float secondsAfter)
    {
        if (!TryPlayChargeReadySound())
            TryPlaySkillChargeSound();
        // Red cells mean danger for the hero. A charmed enemy fights for him, so it isn't one.
        if (AttackSystem.Faction == Faction.Player)
            return;
        // The cells are chosen only once. Otherwise a random attack could hit other cells than it has marked.
        TargetingResult? cells = attack.visualData.visualTargetingModule is { } elsewhere
            ? FindCells(elsewhere)
            : _aim ?? FindCells(attack.targetingModule);
        bool isHeavy = IsHeavy(attack);
        for (int i = 0; i < cells?.Positions?.Count; i++)
        {
            Grid? cell = GridRepository.Instance.CellAt(cells.Positions[i]);
            if (DangerArea.Show(cell, seconds, secondsAfter, isHeavy) is { } shown)
                _warnings.Add(shown);
        }
    }

    bool IsHeavy(AttackData attack) =>
        AttackDamage * attack.damageRate >= GameManager.Instance.ActivePlayer?.MaxHp * HeavyPart;

    /// <summary>Null for an attack that targets a character: it will hit him wherever he is.</summary>
    TargetingResult? FindCells(BaseTargetingModule? module)
    {
        if (module is null)
            return null;
        SceneObject target = (aiMachine.blackBoard.nearEenmyCharacter ?? this).Object;
        return
            FromBlow(() => module.FindTargets(new(Object, target, GetAttackOriginWorldPosition(), isPoint: true)))
                is { Type: TargettingType.Position } found
            ? found
            : null;
    }

    /// <summary>
    /// The time from the start of the warning until the attack is let go; 0 for none, since a dash has already warned.
    /// A hasty thrower also winds up, or nothing would mark where his missile lands.
    /// </summary>
    float WindUpSeconds(AttackData attack) =>
        attack.movementType != AIMovementType.Dash && WarningSeconds(attack) is > 0 and var warning
            ? Math.Max(StrikeSeconds, warning - FlightSeconds(attack))
            : 0;

    /// <summary>
    /// Things that are thrown in a high arc can be seen coming, so their flight counts as part of the warning.
    /// </summary>
    static float FlightSeconds(AttackData attack) =>
        attack.behaviorModule is ParabolicBehaviorModule ? attack.behaviorDuration : 0;

    static float BlowAt(Clip clip)
    {
        foreach (ClipEvent moment in clip.Events)
            if (moment.Raise == BlowWord)
                return moment.At;
        return 0;
    }
}
