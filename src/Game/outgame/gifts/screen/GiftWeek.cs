using System.Numerics;
using Engine;

/// <summary>The lanterns of one week on a rope. Today's is larger, and the others make room for it.</summary>
public sealed class GiftWeek : Component
{
    const float Usual = 144,
        Large = 172,
        UsualScale = 0.84f,
        LargeScale = 1.12f,
        HalfRope = 448,
        Sag = 24;

    public required DailyGiftSlot[] slots;

    /// <summary>Hangs up a lantern for each day, from the given one on, as far as the season goes.</summary>
    /// <param name="days">What each day of the season brings.</param>
    public void Hang(IReadOnlyList<IReadOnlyDictionary<string, int>> days, int first)
    {
        Object.IsOn = first < days.Count;
        for (int i = 0; i < slots.Length; i++)
        {
            slots[i].Object.IsOn = first + i < days.Count;
            if (first + i < days.Count)
                slots[i].RefreshRewardDisplay(days[first + i]);
        }
    }

    public void Lay(DailyGiftSlot? today)
    {
        DailyGiftSlot[] hanging = Array.FindAll(slots, static slot => slot.Object.IsOn);
        float x = -(hanging.Length * Usual + (hanging.Contains(today) ? Large - Usual : 0)) / 2;
        foreach (DailyGiftSlot slot in hanging)
        {
            (float room, float scale) = slot == today ? (Large, LargeScale) : (Usual, UsualScale);
            x += room / 2;
            slot.Object.Need<Box>().Shift = new(x, Sag * (x * x / (HalfRope * HalfRope) - 1));
            slot.Object.LocalScale = new Vector2(scale);
            x += room / 2;
        }
        // Drawn first, so that its rays lie behind the other lanterns.
        if (today is not null && slots.Contains(today))
            today.Object.Place = 0;
    }
}
