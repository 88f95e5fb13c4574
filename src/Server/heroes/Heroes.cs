using System.Reflection;

namespace Server;

/// <summary>Who may be played.</summary>
static class Heroes
{
    const int MostBreakthroughs = 5;

    [Function("gameCharactersGetAuthority")]
    static CharactersAuthorityResponse Get(Account account) => new()
    {
        ok = true, fragments = Fragments(Inventory.Of(account)), commonFragments = [], skinTicket = Inventory.Of(account).items.GetValueOrDefault("skin_ticket"),
        characterProgress = [.. account.Economy.firstHeroes.Union(account.Get<RaisedHeroes>().levels.Keys.Select(Enum.Parse<PlayerType>))
            .Select(hero => new CharacterProgressEntryFb { type = (int)hero, isUnlocked = true, breakthroughLevel = LevelOf(account, hero), unlockedSkinIndices = [0] })],
    };

    /// <summary>How often he has broken through.</summary>
    public static int LevelOf(Account account, PlayerType hero) => account.Get<RaisedHeroes>().levels.GetValueOrDefault(hero.ToString());

    /// <summary>Only developers raise heroes so far.</summary>
    [Function("gameCharactersBreakthrough")]
    static CharactersAuthorityResponse Raise(Account account, CharactersTypeRequest asked)
    {
        var hero = (PlayerType)asked.characterType;
        if (!account.IsDeveloper) throw new RefusedException("PERMISSION_DENIED", "This account is no developer's.");
        if (!Enum.IsDefined(hero) || LevelOf(account, hero) >= MostBreakthroughs) return new() { error = "ERR_LIMIT_REACHED" };
        account.Get<RaisedHeroes>().levels[hero.ToString()] = LevelOf(account, hero) + 1;
        return Get(account);
    }

    /// <summary>Those of newer heroes have longer names in the bag, which hold the short one.</summary>
    static CharacterFragmentSnapshotFb Fragments(Inventory own)
    {
        var fragments = new CharacterFragmentSnapshotFb();
        foreach (FieldInfo field in typeof(CharacterFragmentSnapshotFb).GetFields())
            field.SetValue(fragments, own.items.Where(item => item.Key.Split('|').Contains(field.Name, StringComparer.OrdinalIgnoreCase)).Sum(item => item.Value));
        return fragments;
    }
}

sealed class RaisedHeroes
{
    /// <summary>By their names.</summary>
    public Dictionary<string, int> levels = [];
}
