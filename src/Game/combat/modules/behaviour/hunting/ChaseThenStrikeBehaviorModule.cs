using Engine;

/// <summary>A mark that follows its target, stops, and hits that place a moment later.</summary>
public class ChaseThenStrikeBehaviorModule : BaseBehaviorModule
{
    /// <summary>Seconds for which it follows the target.</summary>
    public float chaseDuration = 2;

    /// <summary>In cells per second; 0 for the speed of the attack.</summary>
    public float chaseSpeed = 3;

    /// <summary>Seconds between the stop and the hit, in which the target can flee.</summary>
    public float strikeDelay = 0.5f;

    /// <summary>The mark stops in the middle of a cell.</summary>
    public bool snapToGridOnLock = true;

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        if (Target(module) is not { } target)
            return;
        module.MoveTo(PlaceOf(target));
        module.startPosition = module.Position;
    }

    public override void Execute(ModuleExecutor module)
    {
        module.lifetime += module.Clock.Delta;
        module.tickTimer += module.Clock.Delta;
        switch (PhaseOf(module))
        {
            case Phase.Chasing:
                if (Target(module) is { } target)
                    Approach(
                        module,
                        PlaceOf(target),
                        (chaseSpeed > 0 ? chaseSpeed : module.speed) * module.Clock.Delta
                    );
                if (module.lifetime + Clock.Slack >= chaseDuration)
                    Lock(module);
                break;
            case Phase.Locked when module.tickTimer + Clock.Slack >= strikeDelay:
                Enter(module, Phase.Struck);
                Strike(module);
                break;
            case Phase.Struck when module.tickTimer + Clock.Slack >= module.duration:
                module.GenerateOnEndEffect();
                break;
        }
    }

    protected virtual void Strike(ModuleExecutor module) => module.RequestColliderGeneration(module.Position);

    void Lock(ModuleExecutor module)
    {
        Enter(module, Phase.Locked);
        if (CellUnder(module) is not { } cell)
            return;
        if (snapToGridOnLock)
            module.MoveTo(cell.vector3Pos);
        if (module.OwnerSystem is { Faction: Faction.Enemy })
            Warn(module, cell);
    }

    /// <summary>Warns on every cell that will be hit.</summary>
    void Warn(ModuleExecutor module, Grid middle)
    {
        AttackData attack = module.Context.AttackData;
        bool isHeavy = module.OwnerCharacter is Enemy foe && foe.IsHeavy(attack.damageRate);
        foreach (Grid cell in new CellSquare(middle, (int)(attack.colliderData.colliderRange / 2)))
            DangerArea.Show(cell, strikeDelay, isHeavy: isHeavy);
    }

    static void Enter(ModuleExecutor module, Phase phase)
    {
        module.tickCount = (int)phase;
        module.tickTimer = 0;
    }

    static Phase PhaseOf(ModuleExecutor module) => (Phase)module.tickCount;

    /// <summary>Whom the mark follows. An enemy's mark follows the hero if no target was named.</summary>
    static SceneObject? Target(ModuleExecutor module)
    {
        if (module.targetTransform.Now is { } target)
            return target;
        bool huntsHero = module.OwnerSystem is { Faction: not Faction.Player };
        return huntsHero && GameManager.Instance.ActivePlayer is { IsDie: false } hero ? hero.Object : null;
    }

    enum Phase
    {
        Chasing,
        Locked,
        Struck,
    }
}
