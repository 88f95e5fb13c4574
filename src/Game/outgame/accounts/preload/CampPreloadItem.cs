namespace OutGame.Boot;

/// <summary>
/// Something that the camp will want. It is asked for beside the game, once it stands in <see cref="CampPreload"/>.
/// </summary>
public abstract class CampPreloadItem : IPreloadItem
{
    /// <summary>Nobody in this game reads it, since nobody waits for the item.</summary>
    public virtual string Name => "UI_Loading_PrepareMailbox_Info";

    public bool IsRequired => false;

    public abstract Task RunAsync();
}
