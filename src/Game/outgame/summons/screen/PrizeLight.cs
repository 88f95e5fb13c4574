using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// The light that runs over the board while a prize is drawn, and skips the prizes that are gone. Once the prize is
/// known, the light slows down, stops there and blinks.
/// </summary>
public sealed class PrizeLight : Component
{
    const float LandedSeconds = 0.5f,
        BlinkSeconds = 0.12f;
    const int Blinks = 2;

    /// <summary>In the order in which the server tells the prizes.</summary>
    public required DimensionSummonSlotUI[] slots;

    /// <summary>The order in which the light visits the slots.</summary>
    public required int[] order;

    /// <summary>How the light runs. Whatever is written here, it still moves and comes to an end.</summary>
    public float highlightInitialDelay = 0.05f,
        highlightMaxDelay = 0.4f,
        summonMinPresentationSeconds = 2;
    public int highlightLandingSteps = 5;

    /// <summary>The places that the light visits, over and over.</summary>
    readonly List<int> _way = [];
    int _next;

    /// <summary>The place that is lit.</summary>
    int? _place;
    double _startedAt,
        _movesAt;

    /// <param name="isGone">True for the places without a prize, which the light leaves out.</param>
    public void Begin(Predicate<int> isGone)
    {
        _way.Clear();
        _way.AddRange(order.Where(place => slots[place].Object.IsOn && !isGone(place)));
        _next = 0;
        _startedAt = Clock.RealTime;
        Move();
    }

    public IEnumerator Co_Run(Func<bool> isEnough)
    {
        while (!isEnough())
        {
            if (Clock.IsRealOver(_movesAt))
                Move();
            yield return null;
        }
    }

    /// <summary>Stops the light at the prize, but not before it has been on its way for some seconds.</summary>
    public IEnumerator Co_StopAt(int place, bool isHero)
    {
        float[] delays = Delays();
        double at = Math.Max(Clock.RealTime, _startedAt + summonMinPresentationSeconds - delays.Sum());
        yield return Co_Run(() => Clock.IsRealOver(at));
        // A repeated answer may tell a prize that has left the board already.
        if (!_way.Contains(place))
            _way.Add(place);
        // The light visits the last places before the prize, then the prize. Some rounds are added, so that the number
        // stays above zero even for the first place.
        int first = _way.IndexOf(place) + _way.Count * delays.Length - (delays.Length - 1);
        for (int i = 0; i < delays.Length; i++)
        {
            at += delays[i];
            while (!Clock.IsRealOver(at))
                yield return null;
            Shine(_way[(first + i) % _way.Count]);
            Sfx.PlayUI(SfxId.UI_BingoSlotHover);
        }
        Sfx.PlayUI(isHero ? SfxId.UI_EquipGacha_UpgradeSuccess3 : SfxId.UI_EquipGacha_ResultSlotShine);
        if (isHero)
            slots[place].Cheer();
        yield return Wait.RealSeconds(LandedSeconds);
        for (int blink = 0; blink < Blinks; blink++)
        {
            slots[place].SetHighlight(false);
            yield return Wait.RealSeconds(BlinkSeconds);
            slots[place].SetHighlight(true);
            yield return Wait.RealSeconds(BlinkSeconds);
        }
        GoOut();
    }

    public void GoOut()
    {
        foreach (DimensionSummonSlotUI slot in slots)
            slot.SetHighlight(false);
        _place = null;
    }

    void Move()
    {
        if (_way.Count > 0)
            Shine(_way[_next++ % _way.Count]);
        _movesAt = Clock.RealTime + Math.Max(0.01f, highlightInitialDelay);
    }

    void Shine(int place)
    {
        if (_place is { } last)
            slots[last].SetHighlight(false);
        slots[place].SetHighlight(true);
        _place = place;
    }

    /// <summary>The seconds between the last steps. Each is longer than the one before by the same factor.</summary>
    float[] Delays()
    {
        float first = Math.Max(0.01f, highlightInitialDelay),
            last = Math.Max(first, highlightMaxDelay);
        int steps = Math.Max(1, highlightLandingSteps);
        return
        [
            .. Enumerable
                .Range(0, steps)
                .Select(step => steps == 1 ? last : first * MathF.Pow(last / first, step / (steps - 1f))),
        ];
    }
}
