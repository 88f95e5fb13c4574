using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Presses for all that is drawn by chance, with the real server. A lucky draw can be looked at without one.
/// </summary>
public sealed class SummonTryout : Component
{
    /// <summary>One prize of each frame, and none of them drawn.</summary>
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
        When(ticket, static async () =>
        {
            PersistentItemManager.Instance.GrantItemLocalFirst(
                nameof(ItemIDType.EquipmentTicketRare),
                1,
                "tryout",
                null
            );
            Show(await Summons.OpenEquipmentTicketAsync(ItemIDType.EquipmentTicketRare, 1));
        });
        When(box, static async () =>
            Show(await Summons.OpenUnknownEquipmentAsync(ItemIDType.UnknownEquipmentNormal, 1))
        );
        When(free, static async () => Show(await Summons.RequestFreeGachaRewards(isTutorial: false, viaAd: false)));
        When(buy, static async () =>
            await UserCurrencyManager.Instance.PurchaseShopItemSecureAsync(nameof(ItemIDType.CrystalStone), 1)
        );
        When(prizes, static async () =>
        {
            // Servers for developers alone give these stones. Elsewhere star gems buy them.
            if (Game.Current.Application.IsDeveloper)
                PersistentItemManager.Instance.GrantItemLocalFirst(
                    nameof(ItemIDType.PickupCatalystStone),
                    25,
                    "tryout",
                    null
                );
            ShopManager shop = ShopManager.Instance;
            await shop.RefreshDimensionSummonConfigAsync(forceRefresh: false);
            if (shop.GetActiveDimensionBanner() is { } board)
                PopupCanvasManager.Instance.OpenDimensionSummonPopup(board);
        });
        // Of the next prize, which is paid by then.
        loseAnswer.Clicked += static () =>
        {
            ServerLine line = Game.Of<ServerConnection>().Line;
            line.Troubled = ["gameGachaDrawDimensionSummon"];
            line.LostAnswers = 1;
        };
        lucky.Clicked += static () =>
            Show([.. _lucky.Select(static id => DataManager.Instance.ItemDB.GetItemByID(id)).OfType<EquipmentItem>()]);
    }

    protected override void Started() => Run(Co_Prepare());

    protected override void Update() =>
        stones.Show("summon-tryout.stones", SaveLoadDataManager.Instance.Server.crystalStones);

    static IEnumerator Co_Prepare()
    {
        SaveLoadDataManager.Instance.InitializeFromLocal();
        yield return Wait.Until(static () => AuthRuntimeContext.Uid.Length > 0);
        yield return UserCurrencyManager.Instance.InitializeCurrency();
    }

    static void When(Button button, Func<Task> draw) => button.Clicked += () => draw().Watch("drawing");

    static void Show(List<EquipmentItem>? drawn) => Popups.Get<EquipGachaResultPopup>().ShowResults(drawn);

    static void Show(List<GachaManager.GachaResult>? drawn, bool canDrawAgain) =>
        Popups.Get<GachaResultPopup>().ShowResults(drawn, canDrawAgain);

    static void Show(List<RewardPopup.RewardItemData>? came) => PopupCanvasManager.Instance.OpenRewardPopup(came);
}
