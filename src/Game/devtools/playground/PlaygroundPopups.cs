/*
 * Offers a button for each kind of popup or message, wired up in Created, and mostly leaves itself
 * open beneath what it opens. Only the novelties close it first. They are also the only ones with
 * state: a counter that moves on to the next feature with each press, while the others show the
 * same thing each time.
 */
using System.Collections;
using Engine;

/// <summary>Opens one popup of each kind, to see how they lie over each other.</summary>
public sealed class PlaygroundPopups : PopupUI
{
    public required Button ask,
        reward,
        toast,
        banner,
        load,
        list,
        shop,
        novelty,
        mail,
        offline;

    int _novelty;

    protected override void Created()
    {
        base.Created();
        ask.Clicked += Ask;
        reward.Clicked += Reward;
        toast.Clicked += () => PopupCanvasManager.Instance.ShowSystemMessageType2("playground.message", 1.5f);
        banner.Clicked += () =>
        {
            PopupCanvasManager.Instance.ShowBlessingUnlockedBanner(
                Game.Of<PictureBook>()["icons/flame"],
                "playground.blessing",
                2
            );
            PopupCanvasManager.Instance.ShowKarmaInfoMessage(2);
        };
        load.Clicked += () => PopupCanvasManager.Instance.RunLoadingTask(Co_Load());
        list.Clicked += () => Popups.Open<PlaygroundList>();
        shop.Clicked += () => Popups.Open<PlaygroundShop>();
        novelty.Clicked += ShowNextNovelty;
        mail.Clicked += static () => PopupCanvasManager.Instance.OpenPostPopup();
        offline.Clicked += GoOffline;
    }

    /// <summary>Also shows novelties that players don't see yet.</summary>
    void ShowNextNovelty()
    {
        // Taken before Close, and searched with its inactive children, since a novelty that isn't
        // on display would otherwise be missed.
        NewContentPopup news = PopupCanvasManager.Instance.newContent;
        Close();
        var all = new List<NewFeature>();
        news.Object.GetAllInChildren(all, alsoInactive: true);
        // The counter grows without end and the remainder wraps it: with 3 features the presses
        // show 0, 1, 2 and then 0 again.
        NewFeature next = all[_novelty++ % all.Count];
        // Marked as ready before opening, which lets unfinished novelties be seen too.
        next.isReady = true;
        news.Open(next);
    }

    static void Ask() =>
        Popups
            .Get<GiveUpPopup>()
            .Open(
                "",
                "playground.ask",
                "",
                "playground.question",
                () => PopupCanvasManager.Instance.ShowSystemMessage("playground.yes", 1.5f),
                null
            );

    static void Reward()
    {
        ItemIDType[] won =
        [
            ItemIDType.GoldCoin,
            ItemIDType.CrystalStone,
            ItemIDType.Key,
            ItemIDType.HealthPotion,
            ItemIDType.EquipmentTicketNormal,
            ItemIDType.PickAxe,
            ItemIDType.FragmentBronik,
            ItemIDType.StarGem,
        ];
        // Powers of 7 give amounts of growing width, from 1, 7 and 49 up to 823543 for the eighth
        // item, so short and long numbers stand side by side.
        PopupCanvasManager.Instance.OpenRewardPopup([
            .. won.Select((item, i) => new RewardPopup.RewardItemData(item, (int)Math.Pow(7, i))),
        ]);
    }

    static void GoOffline()
    {
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        // The cover gets its own hiding method as the callback, so it can be dismissed although
        // the connection was never lost.
        covers.TryShowNetworkDisconnect("playground", covers.HideNetworkDisconnect);
    }

    static IEnumerator Co_Load()
    {
        // Nothing is loaded; the loading screen just lasts as long as this wait.
        yield return Wait.RealSeconds(1.5f);
    }
}
