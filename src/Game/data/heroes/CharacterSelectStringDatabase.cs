/// <summary>The texts about each hero.</summary>
public sealed class CharacterSelectStringDatabase
{
    readonly Dictionary<PlayerType, CharacterInfoEntry> _lookup = [];

    public CharacterSelectStringDatabase(IReadOnlyList<PlayerData> heroes)
    {
        // When two records share a type, TryAdd keeps the first, which is also the one
        // PlayerDatabase finds by that type.
        foreach (PlayerData hero in heroes)
            _lookup.TryAdd(hero.playerType, new(hero));
    }

    public CharacterInfoEntry? GetEntry(PlayerType type) => _lookup.GetValueOrDefault(type);
}
