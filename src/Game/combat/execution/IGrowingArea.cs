/// <summary>A behaviour module whose area can grow while it lasts.</summary>
public interface IGrowingArea
{
    void AdjustSpriteSize(ModuleExecutor module, AttackData attackData);
}
