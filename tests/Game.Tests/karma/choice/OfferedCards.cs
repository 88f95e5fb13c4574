using Engine;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>A hero who is offered karma cards, and what came of it.</summary>
public abstract class OfferedCards : IDisposable
{
    readonly List<string> _told = [];

    protected OfferedCards()
    {
        Hero = Driver.Put<Player>("warrior", 4, 4);
        Ways.KnowCards();
    }

    protected GameDriver Driver { get; } = GameDriver.Start("ground", language: "en");
    protected Player Hero { get; }

    protected static KarmaSelectUI Screen => Popups.Get<KarmaSelectUI>();
    protected static KarmaChoiceUIController Row => Screen.choiceController;

    /// <summary>Which card was taken, and whether the screen has closed, such as "taken 2, closed".</summary>
    protected string Told => string.Join(", ", _told);

    public void Dispose()
    {
        Driver.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static KarmaChoiceData Card(string id, int grade) =>
        new()
        {
            id = id,
            grade = grade,
            positiveEffectId = $"KarmaPositiveAttackBoostEffect_G{grade}",
            negativeEffectId = $"KarmaNegativeMaxHpReductionEffect_G{grade}",
            negativeDurationFloors = 3,
        };

    /// <summary>The cards 1, 2 and 3. The one in the middle stands in front.</summary>
    protected void OfferThree() => Offer(Card("1", 1), Card("2", 1), Card("3", 1));

    protected void Offer(params KarmaChoiceData[] cards) => Offer(cards, null);

    protected void Offer(KarmaChoiceData[] cards, Action<Action<List<KarmaChoiceData>>>? reroll)
    {
        Driver
            .Find<PopupCanvasManager>()
            .OpenKarmaSelectPopup(() => _told.Add("closed"), cards, reroll, card => _told.Add($"taken {card.id}"));
        Driver.Step();
    }

    protected void WaitForButtons(float maxSeconds = 4) =>
        Driver.StepUntil(() => Screen is { canvasGroup.isLocked: false, footer.isLocked: false }, maxSeconds);
}
