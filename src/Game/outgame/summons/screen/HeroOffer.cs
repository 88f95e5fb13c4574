/// <summary>Fragments of heroes, as soon as the lesson about them has begun.</summary>
public sealed class HeroOffer : SummonOffer
{
    /// <summary>Whether heroes can be summoned. That opens with the lesson about them.</summary>
    public static bool IsUnlocked =>
        SaveLoadDataManager.Instance.IsHeroPickUpTutorialDone || TutorialManager.Instance.IsHeroPickUpRunning;

    protected override string Kind => "hero";
    protected override bool IsLocked => !IsUnlocked;
    protected override string OddsPart => "#heroes";

    protected override bool IsUnheard(int count) => SummonCalls.IsUnheard(HeroDraws.WishFor(count));

    protected override async Task<bool> Buy(int count)
    {
        List<GachaManager.GachaResult>? fragments = await GachaManager.Instance.RequestFragmentGacha(count);
        Popups.Get<GachaResultPopup>().ShowResults(fragments, showRetry: true);
        return fragments is { Count: > 0 };
    }
}
