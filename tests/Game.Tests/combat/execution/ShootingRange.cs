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

    /// <summary>All that ever flew; the pool gives the same ones again.</summary>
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

    public ModuleExecutor Throw(AttackData attack, Vector3 aim, SceneObject? target = null)
    {
        Duel.Attacks.CreateModuleExecutor(attack, Duel.Hero, target, aim);
        return Thrown[^1];
    }

    /// <summary>Seconds until it is gone, or the most that were allowed.</summary>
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
