using Engine;

/// <summary>Shows over the hero's head what he has just picked up.</summary>
public sealed class ItemPickupIconManager : Singleton<ItemPickupIconManager>
{
    /// <summary>Without it no icon is ever shown.</summary>
    public Template? viewPrefab;
    public int preloadCount = 5;
    public SceneObject? viewRoot;
    public ItemPickupMotion defaultMotion = ItemPickupMotion.Default;

    /// <param name="headOffset">In cells, above the target.</param>
    public void ShowItemIcon(
        Picture? itemIcon,
        SceneObject? targetTransform,
        float headOffset,
        ItemPickupMotion? motion = null
    )
    {
        if (itemIcon is null || targetTransform is not { IsAlive: true } || viewPrefab is null)
            return;
        Pool.Get(viewPrefab, targetTransform.Position)
            .Need<ItemPickupIconView>()
            .Play(itemIcon, targetTransform, headOffset, motion ?? defaultMotion);
    }

    /// <summary>Called by the view when it has played.</summary>
    public static void Release(ItemPickupIconView view) => Pool.Return(view.Object);

    protected override void Created()
    {
        base.Created();
        if (IsAlive && viewPrefab is not null)
            Game.Pool.Warm(viewPrefab, preloadCount, viewRoot ?? Object);
    }
}
