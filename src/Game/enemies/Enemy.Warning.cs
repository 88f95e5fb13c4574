using System.Numerics;
using Engine;

/// <summary>
/// Before each attack an enemy marks the cells that it will hit, and winds up. It then hits exactly the cells that it
/// has marked.
/// </summary>
public partial class Enemy
{
    /// <summary>
    /// Speed never shortens a warning below this, or nobody could step aside in time. What is thrown in a high arc
    /// comes from afar, while the hero strikes another foe, so its warning isn't shortened at all.
    /// </summary>
    const float LeastWarningSeconds = 0.75f;

    /// <summary>
    /// A hit that takes this part of the hero's maximum health is marked as a heavy one. It is just below a fifth, or
    /// only some heroes would see the skull on the blows of the giant in the last lesson.
    /// </summary>
    const float HeavyPart = 0.19f;

    readonly List<Ref<SceneObject>> _warnings = [];
    TargetingResult? _aim;

    /// <summary>How many times faster it attacks than its kind usually does.</summary>
    float Haste => UsableVelocity(EffectiveAttackVelocity) / UsableVelocity(data.AttackSpeed);

    /// <summary>One of its attacks is marked with the skull of a heavy hit.</summary>
    internal bool HasHeavyBlow => attacks.Any(attack => IsHeavy(attack.damageRate));

    internal bool ThrowsPoison =>
        attacks.Any(static attack =>
            attack.onHitEffects.Any(static effect =>
                effect.effectData is TargetApplyConditionEffect { statusType: StatusType.Poison }
            )
        );

    /// <summary>Whether to mark a hit of so many times its attack with the skull.</summary>
    internal bool IsHeavy(float damageRate) =>
        GameManager.Instance.ActivePlayer is { } hero
        && AttackDamage * damageRate * hero.GetIncomingDamageMultiplier(default) >= hero.MaxHp * HeavyPart;

    /// <summary>Crouches and marks the cells that it will hit. Returns how long that takes.</summary>
    /// <param name="dashSeconds">How long the dash itself will take.</param>
    public float WarnOfDash(AttackData attack, float dashSeconds)
    {
        _furtherSeconds = FurtherSeconds(attack);
        float seconds = WarningSeconds(attack) + _furtherSeconds;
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

    protected virtual float WarningSeconds(AttackData attack) =>
        Math.Max(
            attack.warningSeconds / Haste,
            attack.behaviorModule is ParabolicBehaviorModule
                ? attack.warningSeconds
                : Math.Min(attack.warningSeconds, LeastWarningSeconds)
        );

    protected override void ShowAttack(AttackData attack, float seconds)
    {
        base.ShowAttack(attack, seconds);
        PlayPatternSfx(attack, "start");
        _aim = FindCells(attack.targetingModule);
        if (WindUpSeconds(attack) is not (> 0 and var windUp) || ClipOf(attack) is not { } clip)
            return;
        ShowDanger(attack, windUp + FlightSeconds(attack), 0);
        CurrentWindUpSeconds = windUp;
        _windUp = Run(Co_WindUp(clip, windUp));
    }

    protected override TargetingResult? AimOf(AttackData attack) => _aim;

    protected override void LetGo(AttackData attack)
    {
        // The marks disappear by themselves, since a projectile may still be on its way.
        _warnings.Clear();
        CurrentWindUpSeconds = 0;
        base.LetGo(attack);
    }

    protected override void ClearAttackSequence()
    {
        base.ClearAttackSequence();
        _windUp?.Stop();
        _windUp = null;
        CurrentWindUpSeconds = 0;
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
        bool isHeavy = IsHeavy(attack.damageRate),
            isLine = attack.visualData.visualTargetingModule is LineTargetingModule;
        for (int i = 0; i < cells?.Positions?.Count; i++)
        {
            Grid? cell = GridRepository.Instance.CellAt(cells.Positions[i]);
            // Neither a shot nor a dash comes past a wall.
            if (isLine && cell?.GridEntity is IStopsProjectiles)
                break;
            if (DangerArea.Show(cell, seconds + SecondsTo(cell, attack), secondsAfter, isHeavy) is { } shown)
                _warnings.Add(shown);
        }
    }

    /// <summary>How long a projectile flies until it has reached that cell.</summary>
    float SecondsTo(Grid? cell, AttackData attack) =>
        attack is { behaviorModule: ProjectileBehaviorModule flight, behaviorSpeed: > 0 and var speed }
        && cell is not null
            ? flight.launchDelay + Vector2.Distance(PlaceOf(cell), Object.Position) / speed
            : 0;

    /// <summary>
    /// Null for an attack that targets a character: it will hit him wherever he is. Shots go where the enemy looks, as
    /// the marks do. A hero who has just stepped into their row is still drawn beside it, and shots at his picture
    /// would miss the marked cells.
    /// </summary>
    TargetingResult? FindCells(BaseTargetingModule? module)
    {
        if (module is null)
            return null;
        SceneObject target = (aiMachine.blackBoard.nearEenmyCharacter ?? this).Object;
        var aim = new TargetingContext(Object, target, DirUtil.DirectionToVector3(Direction));
        return FindFromBlow(module, aim) is { Type: TargettingType.Position } found ? found : null;
    }
}
