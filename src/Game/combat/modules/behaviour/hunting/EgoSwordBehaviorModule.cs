using System.Numerics;
using Engine;

/// <summary>
/// A sword that flies by itself. It passes its enemy in a curve, turns behind him and hits from there. It tells the
/// <see cref="IEgoSwordOwner"/> who sent it out where it lands.
/// </summary>
public sealed class EgoSwordBehaviorModule : BaseBehaviorModule, IChecked
{
    const float ArriveDistance = 0.35f,
        TooNear = 0.01f,
        Anywhere = 100;

    /// <summary>In degrees.</summary>
    public float visualZRotationOffset = -DrawnAngle;

    /// <summary>Seconds that it waits in the air before it flies.</summary>
    public float launchDelay;

    /// <summary>Flies on after hitting somebody on its way.</summary>
    public bool isPierce;

    /// <summary>It passes through everybody until this part of its way is done.</summary>
    public float hitEnableProgress = 0.45f;

    /// <summary>How far the curve bends sideways, in cells, times a random factor between the other two.</summary>
    public float curveBulge = 3,
        bulgeScaleMin = 0.7f,
        bulgeScaleMax = 3.8f;

    /// <summary>Half of the curves bend once, the others twice; without this all of them bend twice.</summary>
    public bool randomizeCurveDegree = true;

    /// <summary>Each curve bends to a random side; without this all of them bend to the left.</summary>
    public bool randomizeCurveSide = true;

    /// <summary>How far behind the enemy the point lies at which the sword aims first, in cells.</summary>
    public float behindOffset = 1;

    /// <summary>The parts of its way between which its aim turns from that point to the enemy himself.</summary>
    public float redirectStart = 0.4f,
        redirectEnd = 0.85f;

    public void Check(ContentCheck check)
    {
        check.That(curveBulge >= 0, curveBulge);
        check.That(bulgeScaleMin > 0, bulgeScaleMin);
        check.That(bulgeScaleMax >= bulgeScaleMin, bulgeScaleMax);
        check.That(behindOffset > 0, behindOffset);
        check.That(redirectEnd > redirectStart, redirectEnd);
    }

    public override void Initialize(ModuleExecutor module, AttackExecutionContext context)
    {
        // Cards that make other projectiles faster or slower don't change it.
        module.speed = context.AttackData.behaviorSpeed;
        EgoSwordFlight flight = module.Keep<EgoSwordFlight>();
        Bend(flight);
        module.onBeforeDespawnWithoutEndEffects = static landed => Tell(landed, landed.Position, null);
        if (CombatTargets.IsFoe(context.TargetTransform))
            Follow(module, context.TargetTransform);
        else
            Follow(module, FindNearestEnemy(module, Anywhere));
        Turn(module, flight);
    }

    public override void Execute(ModuleExecutor module)
    {
        EgoSwordFlight flight = module.Keep<EgoSwordFlight>();
        module.lifetime += module.Clock.Delta;
        SceneObject? target = Quarry(module);
        if (module.duration > 0 && module.lifetime + Clock.Slack >= module.duration)
        {
            if (target is not null)
                Hit(module, target);
            module.GenerateOnEndEffect();
            return;
        }
        target ??= FindNearestEnemy(module, Anywhere);
        Follow(module, target);
        if (module.lifetime + Clock.Slack < launchDelay)
        {
            Turn(module, flight);
            return;
        }
        if (target is null)
        {
            module.GenerateOnEndEffect();
            return;
        }
        if (flight.Part < 1 && Vector3.Distance(module.Position, module.targetPosition) > ArriveDistance)
        {
            Fly(module, flight);
            return;
        }
        module.Position = module.targetPosition;
        Hit(module, target);
        module.DespawnWithoutEndEffects();
    }

    public override void OnTriggerRequest(ModuleExecutor module, Shape other)
    {
        if (
            module.Keep<EgoSwordFlight>().Part < hitEnableProgress
            || Struck(module, other) is not { } target
            || IsPassed(target)
        )
            return;
        if (target.Faction == Faction.Enemy)
            Tell(module, PlaceOf(other.Object), target.Object.GetInParents<Enemy>());
        HitOnWay(module, other, target, isPierce);
    }

    /// <summary>It flies through walls and things.</summary>
    static bool IsPassed(IDamageable target) =>
        target is IStopsProjectiles || target is GridFeature { Faction: not Faction.Enemy };

    static void Follow(ModuleExecutor module, SceneObject? target)
    {
        module.targetTransform = target;
        if (target is not null)
            module.targetPosition = PlaceOf(target);
    }

    void Bend(EgoSwordFlight flight)
    {
        IChance chance = Game.Of<IChance>();
        float side = randomizeCurveSide && chance.NextDouble() < 0.5 ? -1 : 1,
            bulge = chance.Between(bulgeScaleMin, bulgeScaleMax);
        int bends = randomizeCurveDegree && chance.NextDouble() < 0.5 ? 1 : 2,
            otherSide = chance.Next(0, 2);
        // A hash of the numbers above, from 0 to 1, that varies the second bend.
        float other =
            MathF.Abs(
                MathF.Sin(side * 12.9898f + bulge * 78.233f + (bends + 1) * 45.164f + otherSide * 23.17f) * 43758.547f
            ) % 1;
        flight.BendsTwice = bends == 2;
        flight.Side = side;
        flight.Bulge = bulge * curveBulge;
        flight.SecondBulge = otherSide == 1 ? -float.Lerp(0.55f, 1.1f, other) : float.Lerp(0.7f, 1.25f, other);
        flight.First = chance.Between(0.18f, 0.4f);
        flight.Second = chance.Between(0.58f, 0.84f);
    }

    void Fly(ModuleExecutor module, EgoSwordFlight flight)
    {
        const float Quickest = 1.35f,
            Slower = 0.35f;
        var curve = new EgoSwordCurve(this, module, flight);
        float hurry = Quickest - Slower * MathF.Max(1 - flight.Part, 0.05f),
            way = MathF.Max(module.speed, 0.01f) * module.Clock.Delta * hurry;
        flight.Part = Math.Min(flight.Part + way / curve.Length(), 1);
        module.Position = curve.At(flight.Part, out _);
        Turn(module, flight);
    }

    /// <summary>Points along the curve at first, and later towards the enemy.</summary>
    void Turn(ModuleExecutor module, EgoSwordFlight flight)
    {
        Vector3 way;
        if (flight.Part >= redirectStart)
            way = module.targetPosition - module.Position;
        else
            new EgoSwordCurve(this, module, flight).At(flight.Part, out way);
        if (way.Length() > TooNear)
            module.direction = Vector3.Normalize(way);
        Face(module, module.direction, -visualZRotationOffset);
    }

    static void Hit(ModuleExecutor module, SceneObject target)
    {
        Tell(module, PlaceOf(target), target.GetInParents<Enemy>());
        module.RequestColliderGeneration(PlaceOf(target));
    }

    static void Tell(ModuleExecutor module, Vector3 place, Enemy? hit) =>
        (module.behaviorOwner as IEgoSwordOwner)?.NotifyProjectileEnemyHit(module, place, hit);
}
