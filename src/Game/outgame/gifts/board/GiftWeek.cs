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

    public void Lay(DailyGiftSlot? today)
    {
        float x = -(slots.Length * Usual + (slots.Contains(today) ? Large - Usual : 0)) / 2;
        foreach (DailyGiftSlot slot in slots)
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
