using Engine;

/// <summary>Has the karma shop. Newcomers first hear what she has to say.</summary>
public sealed class Npc_Hazel : NPC
{
    const float RestSeconds = 1;

    bool _openedShopThisVisit;

    /// <summary>
    /// In real time. Until then she doesn't react, so that pressing the closing key twice doesn't open her shop again.
    /// </summary>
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
        // Newcomers hear a lesson first. If something interrupts it, they can talk to her again.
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

    protected override void Enabled() => ResetOpenedShopThisVisit();
}
