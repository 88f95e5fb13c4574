using System.Globalization;

namespace Server;

/// <summary>Stores the newest save of each account, so that players can continue on any machine.</summary>
static class KeptCopies
{
    /// <summary>The longest save that is accepted, in characters. A full one has half a million.</summary>
    const int LongestSave = 2 << 20,
        LongestDevice = 64;

    [Function("savePutCopy")]
    static SavePutCopyResponse Put(Account account, SavePutCopyRequest asked)
    {
        if (
            asked.mark.device.Length is 0 or > LongestDevice
            || PackedText.Unpack(asked.packed, LongestSave) is not ['{', ..]
        )
            throw new RefusedException("INVALID_ARGUMENT", "That is no save.");
        SaveCopy copy = account.Get<SaveCopy>();
        // The same device has already sent a newer save.
        if (copy.device == asked.mark.device && copy.number >= asked.mark.number)
            return new() { ok = true };
        // This device hasn't seen the stored save, which comes from another one. Accepting its save would lose what was
        // played there.
        if (!IsIn(asked.mark, copy))
            return new() { error = SavePutCopyResponse.NotSeen };
        // Devices recognise a save by this time, so each one must have a different time.
        DateTime now = account.Now.UtcDateTime,
            last = copy.madeAt.Length == 0
                ? default
                : DateTime.Parse(copy.madeAt, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind);
        copy.device = asked.mark.device;
        copy.number = asked.mark.number;
        copy.packed = asked.packed;
        copy.madeAt = (now > last ? now : last.AddTicks(1)).ToString("O", CultureInfo.InvariantCulture);
        return new() { ok = true };
    }

    /// <summary>The stored save; empty if the device already has everything in it.</summary>
    public static string TextFor(Account account, SaveCopyMark mark)
    {
        SaveCopy copy = account.Get<SaveCopy>();
        // Only readable texts are stored.
        return IsIn(mark, copy) ? "" : PackedText.Unpack(copy.packed, LongestSave)!;
    }

    /// <summary>Whether a device with this mark already has everything that is in the stored save.</summary>
    static bool IsIn(SaveCopyMark mark, SaveCopy copy) =>
        copy.packed.Length == 0
        || mark.seen == copy.madeAt
        || mark.seen == SaveCopyMark.Any
        || mark.Knows(copy.device, copy.number);
}

sealed class SaveCopy
{
    public string device = "",
        packed = "",
        madeAt = "";
    public int number;
}
