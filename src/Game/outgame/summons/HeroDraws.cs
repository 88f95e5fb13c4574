using System.Text.Json;
using Engine;
using OutGame.Backend;
using static GachaManager;

/// <summary>
/// Fragments of heroes for crystal stones, and those that a lesson gives. How many there are then is read from the
/// server.
/// </summary>
sealed class HeroDraws(SummonCalls calls)
{
    /// <summary>Always the same, so that the server gives each player the lesson's fragments only once.</summary>
    const string LessonKey = "atdn_bftley_vkcdnkws_pekt_05_sixc_w6";
    const string TooDear = "ERR_NOT_ENOUGH_GEM",
        LessonStone = "hero_pickup_tutorial_retry";

    public static SummonCalls.Wish WishFor(int count) => new("rollCharacter", $"{count}");

    /// <summary>Draws fragments for crystal stones. Null when nothing was drawn.</summary>
    public async Task<List<GachaResult>?> Draw(int count)
    {
        return Take(
            await calls.Draw(WishFor(count), key =>
                BackendClients.Gacha.RollCharacterAsync(
                    new() { count = count, idempotencyKey = key },
                    CancellationToken.None
                )
            )
        );
    }

    /// <summary>
    /// Draws the fragments of the lesson. A player who lacks the crystal stone that they cost is given one.
    /// </summary>
    public async Task<List<GachaResult>?> TakeLesson()
    {
        ServerAnswer<GachaCharacterRollResponse> told = await Learn();
        if (told.Said is { ok: false, error: TooDear })
        {
            UserCurrencyManager purse = UserCurrencyManager.Instance;
            bool isGiven = await purse.Currencies.Change(ItemIDType.CrystalStone, 1, LessonStone, key: null);
            if (isGiven)
                told = await Learn();
        }
        List<GachaResult>? rows = Take(told);
        return rows is { Count: > 0 } ? rows : null;

        static Task<ServerAnswer<GachaCharacterRollResponse>> Learn() =>
            BackendClient.Ask(
                BackendClients.Gacha.GrantHeroPickUpTutorialRewardAsync(
                    new() { idempotencyKey = LessonKey },
                    CancellationToken.None
                ),
                showLoading: true
            );
    }

    static List<GachaResult>? Take(ServerAnswer<GachaCharacterRollResponse> told)
    {
        if (told.Said is { } said)
            SummonCalls.TakeStones(said.remainingGem, told.Asked, said.idempotent);
        if (told.Granted is not { } answer)
        {
            Refusals.TellUnpaid(told.Refused);
            return null;
        }
        RewardSettlement.RecoverAuthority(RewardSettlement.Domain.Character);
        List<GachaResult> rows = [];
        foreach (GachaCharacterResultEntryFb line in answer.results)
            if (ItemOf(line.fragmentKey) is { } item)
                rows.Add(new(item, line.amount, RarityOf(line.amount)));
            else
                Log.Warning($"[summons] this release doesn't know the fragment \"{line.fragmentKey}\"");
        return rows;
    }

    /// <param name="fragment">Exactly as the server writes it: "fragmentBronik".</param>
    static Item? ItemOf(string fragment)
    {
        for (PlayerType hero = PlayerType.Warrior; hero < PlayerType.Total; hero++)
            if (
                HeroRecords.FragmentOf(hero) is { } item
                && fragment == JsonNamingPolicy.CamelCase.ConvertName($"{item}")
            )
                return DataManager.Instance.ItemDB.GetItemByID((int)item);
        return null;
    }

    /// <summary>How rare a card looks: the more fragments it brings, the rarer.</summary>
    static ItemRarity RarityOf(int amount) =>
        amount switch
        {
            >= 50 => ItemRarity.Unique,
            >= 10 => ItemRarity.Rare,
            >= 3 => ItemRarity.Uncommon,
            _ => ItemRarity.Common,
        };
}
