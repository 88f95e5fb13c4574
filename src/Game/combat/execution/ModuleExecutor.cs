using Engine;

/// <summary>Carries the moving or lingering part of an attack through the world.</summary>
public partial class ModuleExecutor : Component
{
    public AttackExecutionContext Context { get; private set; }
}
