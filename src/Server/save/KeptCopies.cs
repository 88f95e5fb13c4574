using System.Globalization;

namespace Server;

/// <summary>Keeps the newest save of each account, so that its player goes on wherever he signs in.</summary>
static class KeptCopies
{
    /// <summary>A full save has half a million characters.</summary>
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
        // This copy may have been overtaken by a newer one of the same device.
        if (copy.device == asked.mark.device && copy.number >= asked.mark.number)
            return new() { ok = true };
        // Somebody who comes back to a machine that was on all the time must not lose what he has played elsewhere.
        if (!IsIn(asked.mark, copy))
            return new() { error = SavePutCopyResponse.NotSeen };
        // A copy is known by this time, so no two may have the same.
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

    /// <summary>The newest save; empty for a device whose own has all that is in it.</summary>
    public static string TextFor(Account account, SaveCopyMark mark)
    {
        SaveCopy copy = account.Get<SaveCopy>();
        // Only texts that can be read are kept.
        return IsIn(mark, copy) ? "" : PackedText.Unpack(copy.packed, LongestSave)!;
    }

    static bool IsIn(SaveCopyMark mark, SaveCopy copy) =>
        copy.packed.Length == 0
        || mark.seen == copy.madeAt
        || mark.seen == SaveCopyMark.Any
        || mark.IsBuiltOn(copy.device, copy.number);
}

sealed class SaveCopy
{
    public string device = "",
        packed = "",
        madeAt = "";
    public int number;
}
