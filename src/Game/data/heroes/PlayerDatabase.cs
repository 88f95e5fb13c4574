/// <summary>All heroes, and what it costs to win and to raise them. The first record of a hero counts.</summary>
public sealed class PlayerDatabase
{
    const int UsualStars = 3, HighStars = 4;

    readonly Dictionary<int, PlayerData> _byID = [];

    public PlayerDatabase(IEnumerable<PlayerData> all)
    {
        players = [.. all];
        foreach (PlayerData player in players) _byID.TryAdd((int)player.playerType, player);
    }

    public IReadOnlyList<PlayerData> players { get; }

    public PlayerData? GetPlayerByID(int id) => _byID.GetValueOrDefault(id);
    public PlayerData? GetPlayerByType(PlayerType type) => GetPlayerByID((int)type);

    public int GetStarGrade(PlayerType type) => GetPlayerByType(type)?.starGrade ?? UsualStars;

    /// <summary>In fragments of the hero.</summary>
    public int GetUnlockFragmentCost(PlayerType type) => IsHighGrade(type) ? 50 : 10;

    /// <summary>In fragments of the hero, for the step that follows that level.</summary>
    public int GetBreakthroughCost(PlayerType type, int currentLevel) => currentLevel switch
    {
        0 => IsHighGrade(type) ? 20 : 10,
        1 => 30,
        2 or 3 => 50,
        _ => 100,
    };

    bool IsHighGrade(PlayerType type) => GetStarGrade(type) >= HighStars;
}
