using System.Reflection;

namespace Server;

/// <summary>Who may be played.</summary>
static class Heroes
{
    [Function("gameCharactersGetAuthority")]
    static CharactersAuthorityResponse Get(Account account) => new()
    {
        ok = true, fragments = Fragments(Inventory.Of(account)), commonFragments = [], skinTicket = Inventory.Of(account).items.GetValueOrDefault("skin_ticket"),
        characterProgress = [.. account.Economy.firstHeroes.Select(hero => new CharacterProgressEntryFb { type = (int)hero, isUnlocked = true, unlockedSkinIndices = [0] })],
    };

    /// <summary>Those of newer heroes have longer names in the bag, which hold the short one.</summary>
    static CharacterFragmentSnapshotFb Fragments(Inventory own)
    {
        var fragments = new CharacterFragmentSnapshotFb();
        foreach (FieldInfo field in typeof(CharacterFragmentSnapshotFb).GetFields())
            field.SetValue(fragments, own.items.Where(item => item.Key.Split('|').Contains(field.Name, StringComparer.OrdinalIgnoreCase)).Sum(item => item.Value));
        return fragments;
    }
}
