using Engine;
using OutGame.Backend;
using Domain = OutGame.Backend.RewardSettlement.Domain;

/// <summary>Members for others who build on this game. Most are one line that leads to another class.</summary>
public static partial class MailService
{
    const string Gold = "gold",
        Key = "key",
        Pickaxe = "pickaxe",
        Satiety = "satiety",
        Fragment = "fragment";

    public static IReadOnlyList<string> KnownMailSubjectKeys => MailTexts.KnownKeys;

    public static string GetDisplayMailSubject(MailItem? mail) => MailTexts.SubjectOf(mail ?? new());

    public static string GetDisplayMailSubject(
        string? mailId,
        string? subject,
        string? baseLanguage,
        IReadOnlyList<MailTranslation>? translations
    ) =>
        MailTexts.SubjectOf(
            new()
            {
                id = mailId ?? "",
                subject = subject ?? "",
                language = baseLanguage ?? "",
                translations = [.. translations ?? []],
            }
        );

    public static string GetDisplayMailBody(MailItem? mail) => MailTexts.BodyOf(mail ?? new());

    public static string? ResolveMailSubjectKeyForDisplay(string? mailId, string? subject) =>
        MailTexts.KeyOf(mailId ?? "", subject ?? "");

    /// <summary>The player's language, as letters name it: "zh-hans" or "en", for example.</summary>
    public static string GetPreferredMailLanguage() => GameLanguage.PlainNameOf(Game.Of<Texts>().Language);

    /// <summary>
    /// Finds the text to show for a value: a map of texts by language, also as JSON, the key of a text, or plain text.
    /// </summary>
    public static string ParseLocalizedString(object? value, string fallback)
    {
        return value switch
        {
            null => fallback,
            string text => Choose(TextsByLanguage.Parse(text)) ?? MailTexts.Find(text) ?? text,
            IReadOnlyDictionary<string, string> map => Choose(map.Select(static text => (text.Key, text.Value)))
                ?? fallback,
            _ => value.ToString() ?? fallback,
        };

        // Unlike letters and news, it prefers Korean to English.
        static string? Choose(IEnumerable<(string Language, string Text)>? texts)
        {
            var all = new TextsByLanguage(texts ?? []);
            return all.Own ?? all.In("ko") ?? all.Nearest;
        }
    }

    /// <returns>How many letters were deleted.</returns>
    public static async Task<int> DeleteMailsAsync(IReadOnlyList<string> mailIds) =>
        mailIds.Count == 0 ? 0 : await Delete(mailIds) ?? 0;

    public static async Task<bool> DeleteMailAsync(string mailId) =>
        !string.IsNullOrWhiteSpace(mailId) && await DeleteMailsAsync([mailId]) > 0;

    /// <summary>Whether one of these gifts will appear in the player's collection.</summary>
    public static bool HasCollectionInventoryReward(IEnumerable<MailAttachment?> attachments) =>
        MailClaims.HasCollected(attachments);

    /// <summary>
    /// Reads all counts that rewards may have changed. The task also ends if the server doesn't answer.
    /// </summary>
    /// <param name="silentBalances">Changes nothing: the player is never shown that they are read.</param>
    public static Task SyncServerSideRewardsAsync(bool silentBalances) =>
        RewardSettlement.Reread(Domain.Wallet | Domain.Keys | Domain.Persistent | Domain.Inventory);

    /// <summary>
    /// Adds the gifts that only exist within a run, such as gold. All others are already counted by the server, and
    /// come with the next reading.
    /// </summary>
    /// <param name="mailId">Not used.</param>
    /// <returns>False if one of the gifts is unknown. The others are added all the same.</returns>
    public static Task<bool> ApplyRewardsAsync(Dictionary<string, int> rewards, string mailId)
    {
        bool isDone = true;
        foreach ((string type, int amount) in rewards)
            isDone &= amount == 0 || TryApply(ToCanonicalRewardType(type), amount);
        if (
            HasCollectionInventoryReward(
                rewards.Select(static gift => new MailAttachment { type = gift.Key, amount = gift.Value })
            )
        )
            MailClaims.MarkCollection();
        return Task.FromResult(isDone);
    }

    /// <summary>The one name of a gift, however it is spelled; empty for an unknown gift.</summary>
    public static string ToCanonicalRewardType(string raw)
    {
        if (string.IsNullOrWhiteSpace(raw))
            return "";
        if (CommonRewardDescriptor.TryParse(raw, out _))
            return raw.Trim();
        string name = AccountItems.Plain(raw);
        if (name is Satiety or "stamina")
            return Satiety;
        return AccountItems.Find(raw) switch
        {
            // In letters, food is only known by its name, not by its number.
            { Item: ItemIDType.PreservedFood or ItemIDType.Chocolate } when int.TryParse(raw, out _) => "",
            // Coins of events and points of a pass are handled elsewhere, and aren't shown as new in the collection.
            {
                Item: ItemIDType.BorderBlockadeSeason1Coin
                    or ItemIDType.MoonEnergy
                    or ItemIDType.HalloweenEventCurrency
                    or ItemIDType.PassExp
            } => "",
            { Place: ItemPlace.Run } known => known.Name,
            { Place: ItemPlace.Heroes } known => AccountItems.Plain($"{known.Item}"),
            { } known => AccountItems.Underlined(known.Item),
            // Fragments may belong to a hero that this release doesn't know yet.
            _ => name.StartsWith(Fragment, StringComparison.Ordinal) ? name : "",
        };
    }

    static bool TryApply(string canonical, int amount)
    {
        ItemManager purse = ItemManager.Instance;
        switch (canonical)
        {
            case Gold:
                purse.AddGold(amount);
                break;
            case Key:
                purse.AddKeys(amount);
                break;
            case Pickaxe:
                purse.AddPickaxes(amount);
                break;
            default:
                return canonical.Length > 0;
        }
        return true;
    }
}
