namespace OutGame.Boot;

/// <summary>Reads which heroes the account has, and how far they have come.</summary>
public sealed class CharacterAuthoritySyncPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_PrepareMailbox_Info";
    public bool IsRequired => false;

    public Task RunAsync() => HeroAnswers.Read(forceRefresh: false);
}
