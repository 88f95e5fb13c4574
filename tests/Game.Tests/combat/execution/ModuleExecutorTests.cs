/*
 * Throws single attacks on a shooting range and checks a flight from its spawn to its return to
 * the pool: direction, size, damage, doubling and end effects. Tests throw, let game time run,
 * then read the flight or the hits of the duel. xUnit builds a new instance for each test, so each
 * has its own range, which Dispose takes down. The pool test leans on three helpers: Kept picks
 * properties by reflection, Another dirties them and StateOf reads them back.
 */
using System.Numerics;
using System.Reflection;
using Engine;
using Xunit;

public sealed class ModuleExecutorTests : IDisposable
{
    /// <summary>
    /// Both aims lie ten cells off in the other axis or beyond a normal shot's reach: from (2, 2),
    /// speed 4 for one second covers only 4.
    /// </summary>
    static readonly Vector3 _farAbove = new(2, 12, 0),
        _farAside = new(12, 2, 0);

    readonly ShootingRange _range = new();

    Duel Duel => _range.Duel;

    public void Dispose() => _range.Dispose();

    /// <summary>
    /// Takes the state of a plain flight, reuses its body for an attack that changes as much as
    /// possible, then throws the plain attack again and expects the first state. Assert.Same proves
    /// that it is one body throughout.
    /// </summary>
    [Fact]
    public void One_from_the_pool_is_as_new()
    {
        AttackData plain = ShootingRange.Shot(new StaticBehaviorModule());
        ModuleExecutor flight = _range.Throw(plain, _farAside);
        List<object?> fresh = StateOf(flight);
        flight.DespawnWithoutEndEffects();

        AttackData loud = ShootingRange.Arrow(new ProjectileBehaviorModule { autoRotate = true, rotationSpeed = 500 });
        loud.visualData = new()
        {
            moduleVisualPrefab = Duel.Area,
            useShadow = true,
            disableModuleVisualHeightOffset = true,
            childTransformScaleOverride = new(3, 1),
            moduleColliderScaleOverride = new(2, 1),
        };
        // The bonus is still in force at the last throw, but the plain shot has no projectile tag
        // and so keeps its size.
        Duel.Stats.Tune(this, tuning => tuning.ProjectileScaleBonus = 0.4f);
        Assert.Same(flight, _range.Throw(loud, _farAside));
        Duel.Ground.Run(0.1f);
        // The radius has left the template's 0.2, so there is something to reset. The count of 2
        // must fall to 0 after the despawn: what was taken along with the body goes back too.
        Assert.Equal((0.3f, 2), (flight.Object.Get<CircleShape>().radius, Game.Current.Pool.Outstanding));
        // Whatever the pool forgets to reset shows up in the last comparison. A new writable
        // property is covered without a change here, if Another has a value of its type.
        foreach (PropertyInfo one in Kept())
            one.SetValue(flight, Another(one.PropertyType));
        Sprite sprite = flight.visual.Get<Sprite>();
        sprite.tint = new Color(1, 0, 0);
        sprite.mirror = true;
        sprite.order = 99;
        sprite.flash = 1;
        flight.Object.LocalAngle = 45;
        flight.onBeforeDespawnWithoutEndEffects = null;
        flight.DespawnWithoutEndEffects();
        Assert.Equal(0, Game.Current.Pool.Outstanding);

        Assert.Same(flight, _range.Throw(plain, _farAside));
        Assert.Equal(fresh, StateOf(flight));
    }

    /// <summary>
    /// The aim is given as an offset from the hero. (3, 4) has length 5, so the way is (0.6, 0.8);
    /// a zero offset has no direction and falls back to (1, 0).
    /// </summary>
    [Theory]
    [InlineData(0, 0, 1, 0)]
    [InlineData(0, -3, 0, -1)]
    [InlineData(3, 4, 0.6f, 0.8f)]
    public void It_sets_out_towards_its_aim_and_to_the_right_without_one(float x, float y, float wayX, float wayY)
    {
        Vector3 way = _range.Throw(ShootingRange.Shot(new ProjectileBehaviorModule()), new(2 + x, 2 + y, 0)).direction;
        Assert.Equal((wayX, wayY), (way.X, way.Y));
    }

    /// <summary>
    /// The size is 1 plus the bonus held between 0 and 0.5: 0.8 gives 1.5, 0.2 gives 1.2 and -0.5
    /// gives 1.
    /// </summary>
    [Theory]
    [InlineData(0.8f, 1.5f)]
    [InlineData(0.2f, 1.2f)]
    [InlineData(-0.5f, 1)]
    public void Larger_projectiles_grow_by_half_at_most(float bonus, float size)
    {
        Duel.Stats.Tune(this, tuning => tuning.ProjectileScaleBonus = bonus);
        AttackData shot = ShootingRange.Shot(new ProjectileBehaviorModule());
        Assert.Equal(Vector2.One, _range.Throw(shot, _farAbove).Object.LocalScale);
        shot.synergyTags = AttackSynergyTag.Projectile;
        Assert.Equal(new Vector2(size), _range.Throw(shot, _farAbove).Object.LocalScale);
    }

    /// <summary>
    /// The enemy is 4 cells from the start, so 4 times 0.05 adds a fifth to the usual 100.
    /// </summary>
    [Fact]
    public void A_hit_from_afar_is_harder()
    {
        Duel.Stats.Tune(this, tuning => tuning.ProjectileDistanceDamageBonusPerCell = 0.05f);
        AttackData shot = ShootingRange.Arrow(new ProjectileBehaviorModule());
        Duel.Enemy.Object.Position = new(2, 6);
        _range.TimeOf(_range.Throw(shot, _farAbove));
        Duel.Ground.Run(0.05f);
        Assert.Equal([120], Duel.Hits.Select(hit => hit.DamageAmount));
    }

    /// <summary>
    /// A chance of 1 doubles whatever may be doubled, so a count of just 2 shows that the copy is
    /// exempt. The copy is still missing after 0.09 s.
    /// </summary>
    [Fact]
    public void A_doubled_shot_follows_a_moment_later_and_is_not_doubled_again()
    {
        Duel.Stats.Tune(this, tuning => tuning.ProjectileDuplicateChance = 1);
        AttackData shot = ShootingRange.Arrow(new ProjectileBehaviorModule { launchDelay = 1 });
        _range.Throw(shot, new(5, 2, 0));
        Duel.Hero.Object.Position = Vector2.Zero;
        Duel.Ground.Run(0.09f);
        Assert.Single(_range.Thrown);
        Duel.Ground.Run(0.5f);
        Assert.Equal(2, _range.Thrown.Count);
        // The hero has moved to (0, 0), yet the copy starts where the first shot did. Its target
        // lies ten cells along the same way, not at the aim of (5, 2).
        Assert.Equal(
            (new Vector3(2, 2, 0), new Vector3(12, 2, 0)),
            (_range.Thrown[1].startPosition, _range.Thrown[1].targetPosition)
        );
    }

    /// <summary>
    /// The first call runs the effect and then despawns. The callback despawns again from inside,
    /// which neither calls it twice nor recycles twice. The second call finds the flight gone and
    /// only runs the effect.
    /// </summary>
    [Fact]
    public void It_goes_once_but_its_end_can_come_again()
    {
        var told = new List<string>();
        AttackData shot = ShootingRange.Shot(new StaticBehaviorModule());
        shot.onEndEffects.Add(
            new()
            {
                effectData = new Note(told),
                effectRate = 0,
                triggerType = EffectTriggerType.OnKill,
            }
        );
        ModuleExecutor.OnModuleExecutorPoolingRecycle += _ => told.Add("recycled");
        ModuleExecutor flight = _range.Throw(shot, _farAbove);
        flight.onBeforeDespawnWithoutEndEffects = one =>
        {
            told.Add("before");
            one.DespawnWithoutEndEffects();
        };
        flight.GenerateOnEndEffect();
        flight.GenerateOnEndEffect();
        Assert.Equal(["end", "before", "recycled", "end"], told);
        Assert.False(flight.IsActive);
    }

    [Fact]
    public void A_finisher_strikes_its_mark_and_comes_back_for_half()
    {
        int arrivals = 0;
        AttackData shot = ShootingRange.Shot(new StaticBehaviorModule(), speed: 6);
        // The flags and the callback belong to the prepared attack, not to its data, hence no
        // Throw. They make it fly although its module is a static one.
        Duel.Attacks.SendOut(
            Duel.Attacks.Prepare(shot, Duel.Hero, null, new(2, 4, 0)) with
            {
                ForceShadowFinisherBoomerang = true,
                ForceShadowFinisherFlyToMark = true,
                OnShadowFinisherArrival = () => arrivals++,
            }
        );
        Assert.InRange(_range.TimeOf(_range.Thrown[0]), 0.5f, 0.65f);
        Duel.Ground.Run(0.05f);
        Assert.Equal((1, 2), (arrivals, Duel.Hits.Count));
        Assert.Equal([100, 50], Duel.Hits.Select(hit => hit.DamageAmount));
    }

    /// <summary>What a flight keeps while it lasts, and must not keep for the next one.</summary>
    static IEnumerable<PropertyInfo> Kept() =>
        typeof(ModuleExecutor)
            .GetProperties(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
            .Where(one =>
                one.CanWrite
                && one.Name is not (nameof(ModuleExecutor.spawnedVisualObject) or nameof(ModuleExecutor.IsTouching))
            );

    List<object?> StateOf(ModuleExecutor flight)
    {
        SceneObject visual = flight.visual,
            shadow = flight.shadow;
        Sprite sprite = visual.Get<Sprite>();
        return
        [
            .. Kept().Select(one => one.GetValue(flight)),
            flight.Object.LocalScale,
            flight.Object.LocalAngle,
            flight.Object.Get<CircleShape>().radius,
            visual.LocalPosition,
            visual.LocalScale,
            visual.LocalAngle,
            visual.IsOn,
            visual.Children.Count,
            shadow.IsOn,
            sprite.tint,
            sprite.mirror,
            sprite.order,
            sprite.flash,
            sprite.IsOn,
        ];
    }

    /// <summary>A value of that type that no fresh flight has.</summary>
    object Another(Type type)
    {
        object[] values =
        [
            7f,
            7,
            true,
            new Vector3(7),
            new Ref<SceneObject>(Duel.Enemy.Object),
            new List<Ref<SceneObject>>(),
            Duel.Attack,
            Duel.Ground[0, 0],
            new Action<ModuleExecutor>(_ => { }),
        ];
        // A boxed nullable is its plain value, so the inner type is compared. The first fit wins,
        // and a type without a fit makes First throw, which asks for a new entry above.
        return values.First((Nullable.GetUnderlyingType(type) ?? type).IsInstanceOfType);
    }

    sealed class Note(List<string> told) : BaseEffectModule
    {
        public override void Execute(EffectContext context) => told.Add("end");
    }
}
