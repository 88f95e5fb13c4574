namespace OutGame.Boot;

/// <summary>Something that the camp will want, and that <see cref="CampPreload"/> asks for beside the game.</summary>
public abstract class CampPreloadItem : IPreloadItem
{
    /// <summary>Nobody in this game reads it, since nobody waits for the item.</summary>
    public virtual string Name => "UI_Loading_PrepareMailbox_Info";

    public bool IsRequired => false;

    public abstract Task RunAsync();
}
