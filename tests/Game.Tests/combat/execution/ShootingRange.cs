using System.Numerics;
using Engine;

/// <summary>A duel in which attacks can fly. What is thrown starts at the hero, (2, 2).</summary>
public sealed class ShootingRange : IDisposable
{
    readonly PlantedContent _folder = new(typeof(ModuleExecutor).Assembly);

    public ShootingRange()
    {
        Duel.Attacks.attackModuler = _folder
            .With(
                "a/module.xml",
                """
                <Object scale="1 1">
                  <ModuleExecutor animator="Visual"/><CircleShape radius="0.2"/>
                  <Object name="Shadow" isOn="false"><Sprite order="4"/></Object>
                  <Object name="Visual" position="0 0.3"><Figure order="5"/><Animator isOn="false"/></Object>
                </Object>
                """
            )
            .Read(new TemplateFormat())
            .Get<Template>("module");
        Duel.Attacks.OnModuleSpawned += (_, executor) => Thrown.Add(executor);
    }

    public Duel Duel { get; } = new();

    /// <summary>All flights that ever began; the pool gives the same bodies again.</summary>
    public List<ModuleExecutor> Thrown { get; } = [];

    public static AttackData Shot(BaseBehaviorModule module, float seconds = 1, float speed = 4) =>
        new()
        {
            damageRate = 1,
            behaviorModule = module,
            behaviorDuration = seconds,
            behaviorSpeed = speed,
            colliderData = new() { colliderRange = 0.5f },
        };

    /// <summary>A shot that counts as a projectile, for all that asks for one.</summary>
    public static AttackData Arrow(BaseBehaviorModule module, float seconds = 1, float speed = 4)
    {
        AttackData arrow = Shot(module, seconds, speed);
        arrow.synergyTags = AttackSynergyTag.Projectile;
        return arrow;
    }

    public ModuleExecutor Throw(AttackData attack, Vector3 aim, SceneObject? target = null)
    {
        Duel.Attacks.CreateModuleExecutor(attack, Duel.Hero, target, aim);
        return Thrown[^1];
    }

    /// <summary>Plays until the flight is over, for so many seconds at most, and returns how many it took.</summary>
    public float TimeOf(ModuleExecutor flight, float maxSeconds = 5)
    {
        Clock clock = Duel.Ground.Game.Clock;
        double start = clock.Time;
        Duel.Ground.StepUntil(() => !flight.IsActive || clock.Time - start >= maxSeconds, maxSeconds + 1);
        return (float)(clock.Time - start);
    }

    public void Dispose()
    {
        Duel.Dispose();
        _folder.Dispose();
    }
}
