using Engine;

/// <summary>Carries the moving or lingering part of an attack through the world.</summary>
public partial class ModuleExecutor : Component
{
    public AttackExecutionContext Context { get; private set; }

    /// <summary>Sets out. The effect that announced it, if any, is returned by this executor.</summary>
    public void Initialize(AttackExecutionContext context, SceneObject? spawnedPrepareEffectVisual) => Context = context;
}
