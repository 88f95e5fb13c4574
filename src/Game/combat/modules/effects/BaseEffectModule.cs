/// <summary>
/// Does one thing when an attack starts, hits or ends. Shared by all attacks that name it, so it stores nothing.
/// </summary>
public abstract class BaseEffectModule : ContentRecord
{
    public abstract void Execute(EffectContext context);
}
