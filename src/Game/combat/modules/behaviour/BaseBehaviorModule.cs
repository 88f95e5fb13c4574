using Engine;

/// <summary>
/// Moves what carries an attack, asks it for hits and ends it. Shared by all that name it: what belongs to one flight is kept
/// by its executor.
/// </summary>
public abstract class BaseBehaviorModule : ContentRecord
{
    public virtual void Initialize(ModuleExecutor module, AttackExecutionContext context) { }

    /// <summary>In every step in which the game isn't paused.</summary>
    public abstract void Execute(ModuleExecutor module);

    /// <summary>The executor begins to touch something.</summary>
    public virtual void OnTriggerRequest(ModuleExecutor module, Shape other) { }

    /// <summary>Degrees against the clock, from up.</summary>
    protected static float ToAngle(Direction dir) => dir switch
    {
        Direction.Down => 180,
        Direction.Left => 90,
        Direction.Right => 270,
        Direction.UpLeft => 45,
        Direction.UpRight => 315,
        Direction.DownLeft => 135,
        Direction.DownRight => 225,
        _ => 0,
    };
}
