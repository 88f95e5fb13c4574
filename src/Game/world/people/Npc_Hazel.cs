using Engine;

/// <summary>Sells what lasts for a whole run: once to newcomers, and later as often as the hero asks.</summary>
public sealed class Npc_Hazel : NPC
{
    const float RestSeconds = 1;

    bool _openedShopThisVisit;

    /// <summary>The key that has closed her shop, pressed once more, doesn't open it again.</summary>
    double _restsUntil;

    public static void ResetOpenedShopThisVisitForAllInScene()
    {
        var all = new List<Npc_Hazel>();
        Game.Current.Tree.Root.GetAllInChildren(all, alsoInactive: true);
        foreach (Npc_Hazel hazel in all)
        {
            hazel.ResetOpenedShopThisVisit();
            hazel._restsUntil = hazel.Clock.RealTime + RestSeconds;
        }
    }

    public void ResetOpenedShopThisVisit() => _openedShopThisVisit = false;

    public override void Interact(Player player)
    {
        if (!Clock.IsRealOver(_restsUntil))
            return;
        if (_openedShopThisVisit)
        {
            // Hazel has nothing more for the hero on this visit.
            Run(
                Remarks.Co_Say(
                    GameManager.Instance.Waking.HasWon ? "lesson.hazel.portal.won" : "lesson.hazel.portal",
                    Object,
                    BubblePlace.Below
                )
            );
            return;
        }
        // Newcomers hear her out first. If something cuts her short, they can speak to her again.
        if (
            !SaveLoadDataManager.Instance.IsDeathTutorialDone
            && TutorialManager.Instance.StartTutorialSequence(TutorialStepType.KarmaShop, Object, onComplete: () =>
                _openedShopThisVisit = true
            )
        )
            return;
        _openedShopThisVisit = true;
        PopupCanvasManager.Instance.OpenKarmaShop();
    }

    protected override void Enabled()
    {
        base.Enabled();
        ResetOpenedShopThisVisit();
    }
}
