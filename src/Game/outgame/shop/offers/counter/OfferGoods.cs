/*
 * Lays a package's rewards out in a row on copies of one template, which are kept and used again
 * for the next package; Show sets how many are in use, and Drop goes by that number.
 */
using Engine;

/// <summary>What a package holds, on cushions on Zeriz's counter.</summary>
public sealed class OfferGoods : Component
{
    /// <summary>
    /// Three goods lie at -180, 90 and 360 with scale 0.86; four are drawn at 0.86 * 3 / 4 = 0.645.
    /// </summary>
    const float Left = -180,
        Right = 360,
        FirstOfTwo = -40,
        SecondOfTwo = 320,
        Alone = 140,
        SmallScale = 0.86f;

    public required Template good;

    readonly List<OfferGood> _goods = [];
    int _count;

    public void Show(IReadOnlyList<PackageReward> rewards)
    {
        _count = rewards.Count;
        while (_goods.Count < _count)
            _goods.Add(good.Copy(Object).Need<OfferGood>());
        for (int i = 0; i < _goods.Count; i++)
        {
            _goods[i].Object.IsOn = i < _count;
            // Copies left over from a larger package stay hidden and keep their old reward.
            if (i >= _count)
                continue;
            (float x, float scale) = PlaceOf(i, _count);
            _goods[i].Object.Need<Box>().Shift = new(x, 0);
            _goods[i].Object.LocalScale = new(scale);
            _goods[i].Show(rewards[i]);
        }
    }

    /// <summary>Marks the goods as bought.</summary>
    public void Tick()
    {
        // Hidden copies are ticked too, but showing a reward on one clears its tick.
        foreach (OfferGood one in _goods)
            one.done.Object.IsOn = true;
    }

    public void Drop()
    {
        for (int i = 0; i < _count; i++)
            _goods[i].Drop(i);
    }

    /// <summary>A single thing lies under Zeriz's hand. Three or more are drawn smaller.</summary>
    static (float X, float Scale) PlaceOf(int place, int count) =>
        count switch
        {
            1 => (Alone, 1),
            2 => (place == 0 ? FirstOfTwo : SecondOfTwo, 1),
            _ => (float.Lerp(Left, Right, place / (count - 1f)), SmallScale * 3 / count),
        };
}
