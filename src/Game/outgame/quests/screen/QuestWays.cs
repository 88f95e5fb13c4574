using Engine;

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
                Tell("UI_NoActiveSummon_Info");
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

    static void Tell(string sentence) =>
        PopupCanvasManager.Instance.ShowSystemMessageHere(sentence, SystemMessages.UsualSeconds);
}
