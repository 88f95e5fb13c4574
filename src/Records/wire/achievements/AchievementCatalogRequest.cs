/// <summary>Asks for the achievements and what the player has reached.</summary>
public sealed class AchievementCatalogRequest
{
    public string catalogId = "";
}
