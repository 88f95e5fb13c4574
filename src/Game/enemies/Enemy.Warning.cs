using Engine;

/// <summary>
/// Before each blow an enemy shows where that will land, and winds up until then. What was shown is what is hit.
/// </summary>
public partial class Enemy
{
    /// <summary>The end of a wind-up, which is as quick as the blow.</summary>
    const float StrikeSeconds = 0.07f;

    /// <summary>No enemy warns shorter, however quick it is: nobody could step aside in time.</summary>
    const float LeastWarningSeconds = 0.35f;

    /// <summary>The part of the hero's whole health from which a blow is shown as a heavy one.</summary>
    const float HeavyPart = 1 / 3f;

    readonly List<Ref<SceneObject>> _warnings = [];
    TargetingResult? _aim;
    Routine? _windUp;

    /// <summary>How many times faster it strikes than others of its kind.</summary>
    float Haste => UsableVelocity(EffectiveAttackVelocity) / UsableVelocity(data.AttackSpeed);

    /// <summary>One of its blows shows the skull of a heavy one.</summary>
    internal bool HasHeavyBlow => attacks.Any(IsHeavy);

    /// <summary>Crouches and shows its way. Gives back how long that takes.</summary>
    /// <param name="dashSeconds">What it takes to get there.</param>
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

    /// <summary>Takes back what it has shown: the blow won't come.</summary>
    public void EndWarning()
    {
        foreach (Ref<SceneObject> warning in _warnings)
            if (warning.Now is { } shown)
                Pool.Return(shown);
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
        // The clip is stretched up to the strike, which itself is as quick as ever.
        float velocity = Animator.Speed,
            strike = Math.Min(StrikeSeconds, Math.Min(windUp, BlowAt(clip) / velocity) / 2);
        Animator.Speed = (BlowAt(clip) - strike * velocity) / (windUp - strike);
        _windUp = After(windUp - strike, () => Animator.Speed = velocity);
    }

    protected override TargetingResult? AimOf(AttackData attack) => attack == activeMainAttack ? _aim : null;

    protected override void LetGo(AttackData attack)
    {
        // The red cells run out by themselves, since what it throws may still be on its way.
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
        // Red cells mean danger for the hero, and the charmed are none.
        if (AttackSystem.Faction == Faction.Player)
            return;
        // Looked for only once, or chance could pick other cells for the blow than were shown.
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

    /// <summary>Null for an attack that follows somebody: it strikes him wherever he is.</summary>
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

    /// <summary>From the first sign to the moment at which it lets go. A dash has warned already.</summary>
    float WindUpSeconds(AttackData attack) =>
        attack.movementType == AIMovementType.Dash ? 0 : Math.Max(0, WarningSeconds(attack) - FlightSeconds(attack));

    /// <summary>A thing that is thrown high can be seen coming, so its flight belongs to the warning.</summary>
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
