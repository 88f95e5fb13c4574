namespace OutGame.Boot;

/// <summary>Reads which heroes the account has, and how far they have come.</summary>
public sealed class CharacterAuthoritySyncPreloadItem : CampPreloadItem
{
    public override Task RunAsync() => HeroAnswers.Read(forceRefresh: false);
}
