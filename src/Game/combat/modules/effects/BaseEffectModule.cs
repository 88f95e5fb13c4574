/// <summary>
/// Does one thing when an attack starts, hits or ends. Shared by all that name it, so it remembers nothing.
/// </summary>
public abstract class BaseEffectModule : ContentRecord
{
    public abstract void Execute(EffectContext context);
}
