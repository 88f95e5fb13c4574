using Engine;
using OutGame.Backend;

/// <summary>
/// Leads the player to the place where he can do a daily quest, if the camp has a way there. For quests that belong to
/// a run, a message says so.
/// </summary>
static class QuestWays
{
    public static void Lead(DailyQuestType quest)
    {
        CampPanelController? doors = FixedCanvasManager.InstanceOrNone?.Camp;
        switch (quest)
        {
            case DailyQuestType.EquipmentGacha:
                doors?.OnClick_OpenShop();
                break;
            case DailyQuestType.KillGoldenGhoul:
                doors?.OnClick_OpenEventMode();
                break;
            case DailyQuestType.HeroChange
                when Game.Current.Scenes.Find<CampFire>() is { } fire && GameManager.Instance.ActivePlayer is { } hero:
                fire.Interact(hero);
                break;
            // Newcomers have quests earlier than this.
            case DailyQuestType.HeroGacha when !CampUnlocks.Has(CampUnlock.FirstHero):
                Tell(Game.Of<Content>().Get<ItemUse>("Prizes").Written);
                break;
            case DailyQuestType.HeroGacha
                when Game.Own<CampGuestList>()
                    .Present(DailyResetPolicy.NowUtcMs)
                    .Find(static guest => guest.Subject == CampGuest.Kind.Summon)
                    is { } board:
                board.Open();
                break;
            case DailyQuestType.HeroGacha:
                TellOfNoBoard(ShopManager.Instance.Boards);
                break;
            case DailyQuestType.VisitKarmaShop:
                Tell("quests.after_run");
                break;
            // Zeriz sells in a run. In the camp she only hands out tasks.
            case DailyQuestType.BuyFromZeriz:
                Tell("quests.zeriz_where");
                CampGoals.ShowWayToGate();
                break;
            default:
                Tell("Tutorial_6_Dialogue_5");
                CampGoals.ShowWayToGate();
                break;
        }
    }

    /// <summary>As long as the server hasn't told of the newest boards, nobody knows whether there is one.</summary>
    static void TellOfNoBoard(PrizeBoards boards)
    {
        if (boards.IsFetched && boards.First?.IsExpired() != true)
        {
            Tell("UI_NoActiveSummon_Info");
            return;
        }
        boards.Read(force: true).Watch("asking for the boards of prizes");
        Tell(Refusals.Failed);
    }

    static void Tell(string sentence) =>
        PopupCanvasManager.Instance.ShowSystemMessageHere(sentence, SystemMessages.UsualSeconds);
}
