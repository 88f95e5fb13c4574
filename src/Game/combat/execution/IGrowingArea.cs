/// <summary>A behaviour module whose area can grow while it is in the world.</summary>
public interface IGrowingArea
{
    void AdjustSpriteSize(ModuleExecutor module, AttackData attackData);
}
