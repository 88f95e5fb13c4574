/// <summary>The records of the account's heroes.</summary>
public static class HeroRecords
{
    const string IdStart = "PlayerType";

    public static string IdOf(PlayerType type) => IdStart + type;

    public static bool IsHero(PlayerType type) => type is >= PlayerType.Warrior and < PlayerType.Total;

    public static PlayerType Clamp(PlayerType type) => IsHero(type) ? type : PlayerType.Warrior;

    /// <summary>Whether that hero charges a skill. The others shoot for as long as a press is held.</summary>
    public static bool ChargesSkill(PlayerType type) => PartOf(type) is not ChannellingPlayer;

    /// <summary>
    /// Whether that hero has a skill of his own, even if he doesn't charge it: Silvia's gatling is one, and has to be
    /// wound up. The archer's arrows are blows.
    /// </summary>
    public static bool HasSkill(PlayerType type) => PartOf(type) is { chargeAttack.isSkillAttack: true };

    /// <summary>
    /// Whether that hero has something of that kind without any blessing, as the signs of his skills tell.
    /// </summary>
    public static bool Has(PlayerType type, BlessSourceTag kind)
    {
        if (DataManager.Instance.PlayerDB.GetPlayerByType(type) is not { } record)
            return false;
        int reached = BreakthroughOf(SaveLoadDataManager.Instance.Server, type);
        return record
            .breakthroughSourceTags.Take(reached)
            .Append(record.passiveSourceTags)
            .Append(record.activeSourceTags)
            .Any(signs => signs.HasFlag(kind));
    }

    public static PlayerType TypeOf(PlayerSave player)
    {
        string name = (player.playerId ?? "").Replace(IdStart, "", StringComparison.Ordinal);
        return Clamp(Enum.TryParse(name, ignoreCase: true, out PlayerType type) ? type : player.playerType);
    }

    /// <summary>
    /// The record of that hero. What every player owns is added to it if it is missing. A hero without a record gets a
    /// fresh one, which isn't saved.
    /// </summary>
    public static CharacterProgressSave ProgressOf(ServerAuthorityData server, PlayerType type)
    {
        if (server.characterProgress.Find(hero => hero.type == type) is not { } known)
            return New(type);
        known.isUnlocked |= IsFirst(type);
        known.unlockedSkinIndices = CleanSkins(known.unlockedSkinIndices);
        return known;
    }

    /// <summary>The skins in order, and only once each. The usual one is always there.</summary>
    public static List<int> CleanSkins(IEnumerable<int> given) =>
        [.. given.Append(0).Where(static skin => skin >= 0).Distinct().Order()];

    /// <summary>The item of which that hero is made; null for a type that is no hero.</summary>
    public static ItemIDType? FragmentOf(PlayerType type) => AccountItems.PiecesOf(type)?.Item;

    /// <summary>How many fragments of that hero the account has.</summary>
    public static int FragmentsOf(ServerAuthorityData server, PlayerType type) =>
        AccountItems.PiecesOf(type)?.Count?.Invoke(server) ?? 0;

    /// <summary>The hero that it is a piece of; null for anything else.</summary>
    public static PlayerType? HeroOf(ItemIDType fragment) => AccountItems.Of(fragment)?.Hero;

    /// <summary>These heroes are there from the beginning, whatever a list says.</summary>
    static bool IsFirst(PlayerType type) => type is PlayerType.Warrior or PlayerType.Mage;

    /// <summary>The hero's breakthroughs. This is asked in the middle of a fight, so it allocates nothing.</summary>
    public static int BreakthroughOf(ServerAuthorityData server, PlayerType type)
    {
        foreach (CharacterProgressSave known in server.characterProgress)
            if (known.type == type)
                return known.breakthroughLevel;
        return 0;
    }

    public static void AddMissing(ServerAuthorityData server)
    {
        for (PlayerType type = PlayerType.Warrior; type < PlayerType.Total; type++)
            if (!server.characterProgress.Exists(hero => hero.type == type))
                server.characterProgress.Add(New(type));
    }

    /// <summary>Notes entries of the hero codex whose reward was taken. False when all of them were known.</summary>
    public static bool AddCompleted(SaveLoadDataManager save, IEnumerable<string> entries)
    {
        List<string> known = save.Local.completedHeroDictionaryIds;
        List<string> news = [.. entries.Where(entry => !string.IsNullOrWhiteSpace(entry)).Except(known)];
        if (news.Count == 0)
            return false;
        known.AddRange(news);
        save.SaveAccountSoon();
        GameManager.Instance.ActivePlayer?.AttributeSystem.ApplyHeroDictionaryStatRewards();
        return true;
    }

    static CharacterProgressSave New(PlayerType type) =>
        new()
        {
            type = type,
            isUnlocked = IsFirst(type),
            unlockedSkinIndices = [0],
        };

    static Player? PartOf(PlayerType type) => DataManager.Instance.PlayerDB.GetPlayerByType(type)?.prefab.Get<Player>();
}
