namespace Server;

/// <summary>Who may be played, and what he wears.</summary>
static class Heroes
{
    [Function("gameCharactersGetAuthority")]
    static CharactersAuthorityResponse Get(Account account) => new()
    {
        ok = true, fragments = new(), commonFragments = [],
        characterProgress = [.. account.Economy.firstHeroes.Select(hero => new CharacterProgressEntryFb { type = (int)hero, isUnlocked = true, unlockedSkinIndices = [0] })],
    };

    [Function("equipmentGetState")]
    static EquipmentStateResponse GetEquipment(Account account) => new() { items = [], slotLevels = new() };
}
