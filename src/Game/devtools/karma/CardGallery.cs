using Engine;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>
/// Offers karma cards: C brings the next three, each with a gain and a price. They are only looked at here and do
/// nothing; `--screen stage` plays them.
/// </summary>
public sealed class CardGallery : Tryout
{
    const int OnAPage = 3;

    public required KarmaCardEffect[] gains,
        prices;

    int _next,
        _level;

    protected override void Created() => On("next cards", Key.C, Offer);

    void Offer()
    {
        bool isTaken = false;
        PopupCanvasManager.Instance.OpenKarmaSelectPopup(
            Show,
            NextPage(),
            deliver => deliver(NextPage()),
            card => isTaken = !KarmaManager.IsSkipKarmaChoice(card),
            ++_level
        );

        void Show()
        {
            const float BannerSeconds = 3.5f;
            if (isTaken)
                KarmaManager.Instance.ShowKarmaInfluenceBannerAndFx(BannerSeconds);
        }
    }

    List<KarmaChoiceData> NextPage()
    {
        List<KarmaChoiceData> page = [];
        for (; page.Count < OnAPage; _next++)
        {
            KarmaCardEffect gain = gains[_next % gains.Length],
                price = prices[_next % prices.Length];
            page.Add(
                new()
                {
                    id = $"{_next}",
                    grade = gain.Grade,
                    positiveEffectId = gain.EffectId,
                    negativeEffectId = price.EffectId,
                    negativeDurationFloors = 2 + gain.Grade,
                }
            );
        }
        return page;
    }
}
