/// <summary>What is written about each hero.</summary>
public sealed class CharacterSelectStringDatabase(IReadOnlyList<PlayerData> heroes)
{
    readonly Dictionary<PlayerType, CharacterInfoEntry> _lookup = [];

    public CharacterInfoEntry? GetEntry(PlayerType type)
    {
        if (_lookup.TryGetValue(type, out CharacterInfoEntry? known))
            return known;
        return heroes.FirstOrDefault(hero => hero.playerType == type) is { } hero ? _lookup[type] = new(hero) : null;
    }
}
