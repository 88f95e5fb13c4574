/// <summary>
/// All heroes, and what it costs to win and to raise them. Of two records for one hero the first counts.
/// </summary>
public sealed class PlayerDatabase
{
    readonly Dictionary<int, PlayerData> _byID = [];
    readonly HeroPrices _prices;

    public PlayerDatabase(IEnumerable<PlayerData> all, HeroPrices prices)
    {
        _prices = prices;
        players = [.. all];
        foreach (PlayerData player in players)
            _byID.TryAdd((int)player.playerType, player);
    }

    public IReadOnlyList<PlayerData> players { get; }

    /// <summary>The texts about the heroes.</summary>
    public CharacterSelectStringDatabase characterStringDatabase => field ??= new(players);

    public PlayerData? GetPlayerByID(int id) => _byID.GetValueOrDefault(id);

    public PlayerData? GetPlayerByType(PlayerType type) => GetPlayerByID((int)type);

    public int GetStarGrade(PlayerType type) => GetPlayerByType(type)?.starGrade ?? _prices.usualStars;

    /// <summary>In fragments of the hero.</summary>
    public int GetUnlockFragmentCost(PlayerType type) => _prices.OfWinning(GetStarGrade(type));

    /// <summary>In fragments of the hero, for the step that follows that level.</summary>
    public int GetBreakthroughCost(PlayerType type, int currentLevel) =>
        _prices.OfBreakthrough(GetStarGrade(type), currentLevel);
}
