/*
 * Lets a developer try the draws one button at a time and see what comes in the game's own popups.
 * The account is prepared first and the currencies after it. Most clicks go through When, which
 * starts a request, and the answer goes to the Show whose parameter fits the kind of list that
 * came back. The count of stones is read anew on each update, so it follows a draw without any
 * event.
 */
using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// Buttons for everything that is drawn by chance, with the real server. One of them shows a lucky draw without it.
/// </summary>
public sealed class SummonTryout : Component
{
    /// <summary>One prize for each kind of frame, to be shown without a draw.</summary>
    static readonly IReadOnlyList<int> _lucky = [10001, 11201, 10301, 12101, 10201, 11001, 10101, 13306, 11301, 14105];

    public required Button one,
        ten,
        lucky,
        hero,
        heroes,
        lesson,
        ticket,
        box,
        free,
        buy,
        prizes,
        loseAnswer;
    public required Text stones;

    static GachaManager Summons => GachaManager.Instance;

    protected override void Created()
    {
        When(one, static async () => Show(await Summons.RequestAllGacha(1)));
        When(ten, static async () => Show(await Summons.RequestAllGacha(10)));
        When(hero, static async () => Show(await Summons.RequestFragmentGacha(1), canDrawAgain: true));
        When(heroes, static async () => Show(await Summons.RequestFragmentGacha(10), canDrawAgain: true));
        When(lesson, static async () =>
            Show(await Summons.RequestHeroPickUpTutorialFragmentRewardAsync(), canDrawAgain: false)
        );
        When(ticket, OpenTicket);
        When(box, static async () =>
            Show(await Summons.OpenUnknownEquipmentAsync(ItemIDType.UnknownEquipmentNormal, 1))
        );
        When(free, static async () => Show(await Summons.RequestFreeGachaRewards(isTutorial: false, viaAd: false)));
        When(buy, static async () => await GemPurchase.Buy(nameof(ItemIDType.CrystalStone), 1));
        When(prizes, OpenPrizes);
        loseAnswer.Clicked += LoseNextPrize;
        // Takes the prizes straight from the item database. OfType drops whatever is null or no
        // equipment, so the popup may show fewer prizes than there are ids.
        lucky.Clicked += static () =>
            Show([.. _lucky.Select(static id => DataManager.Instance.ItemDB.GetItemByID(id)).OfType<EquipmentItem>()]);
    }

    protected override void Started() => Run(Co_Prepare());

    protected override void Update() =>
        stones.Show("summon-tryout.stones", SaveLoadDataManager.Instance.Server.crystalStones);

    static IEnumerator Co_Prepare()
    {
        // The currencies are only asked for once the account is ready, since each yield waits for
        // its step to end.
        yield return TryoutAccount.Co_Prepare();
        yield return UserCurrencyManager.Instance.InitializeCurrency();
    }

    static async Task OpenTicket()
    {
        // The ticket has to be given first, so that there is one to open.
        Give(ItemIDType.EquipmentTicketRare, 1);
        Show(await Summons.OpenEquipmentTicketAsync(ItemIDType.EquipmentTicketRare, 1));
    }

    static async Task OpenPrizes()
    {
        const int Stones = 25;
        // Only a server for developers gives these stones. Elsewhere they are bought with star gems.
        if (Game.Current.Application.IsDeveloper)
            Give(ItemIDType.PickupCatalystStone, Stones);
        ShopManager shop = ShopManager.Instance;
        // First is looked at only after the boards have been read. If there is none, no popup
        // opens.
        await shop.Boards.Read(force: false);
        if (shop.Boards.First is { } board)
            PopupCanvasManager.Instance.OpenDimensionSummonPopup(board);
    }

    /// <summary>The answer to the next draw from a board of prizes gets lost, after the draw was paid for.</summary>
    static void LoseNextPrize()
    {
        ServerLine line = Game.Of<ServerConnection>().Line;
        // Only the call named here is troubled, and the count of one leaves later draws their
        // answers.
        line.Troubled = ["gameGachaDrawDimensionSummon"];
        line.LostAnswers = 1;
    }

    static void Give(ItemIDType item, int count) => Game.Own<FoundThings>().Give(item, count, "tryout", name: null);

    /// <summary>
    /// A click handler can't be awaited, so the task is handed to Watch instead of being dropped.
    /// </summary>
    static void When(Button button, Func<Task> draw) => button.Clicked += () => draw().Watch("drawing");

    static void Show(List<EquipmentItem>? drawn) => Popups.Get<EquipGachaResultPopup>().ShowResults(drawn);

    static void Show(List<GachaManager.GachaResult>? drawn, bool canDrawAgain) =>
        Popups.Get<GachaResultPopup>().ShowResults(drawn, canDrawAgain);

    static void Show(List<RewardPopup.RewardItemData>? came) => PopupCanvasManager.Instance.OpenRewardPopup(came);
}
