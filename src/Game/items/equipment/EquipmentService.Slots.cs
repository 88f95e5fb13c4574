/*
 * Pays for a higher slot level and takes over the levels and grindstones that the server returns.
 * UpgradeEquipmentSlotAsync gives Raise to Send, which may run it twice; the second run finds the
 * key that the first has noted and asks with it again. So the note must be on the disk before the
 * request leaves.
 */
using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Raises slots. The key of each raise stays on the disk until the server has answered, so that none is paid twice.
/// </summary>
public static partial class EquipmentService
{
    public static async Task<UpgradeEquipmentSlotResultDto?> UpgradeEquipmentSlotAsync(string slot, int delta)
    {
        string uid = AuthRuntimeContext.Uid;
        if (uid.Length == 0)
            return null;
        ServerAnswer<EquipmentUpgradeResponse> answer = await Send(() => Raise(uid, slot, delta));
        if (answer.Granted is not { slotLevels: { } told, grindstone: var left })
            return null;
        InvalidateEquipmentStateReads();
        EquipmentManager.Instance.TakeSlotLevels(told);
        await UserCurrencyManager.Instance.Currencies.TakeBalance(
            ItemIDType.Grindstone,
            left,
            answer.Asked,
            answer.Granted.idempotent
        );
        return new()
        {
            Earring = told.Earring,
            Necklace = told.Necklace,
            Ring = told.Ring,
            Bracelet = told.Bracelet,
            Grindstone = left,
        };
    }

    static async Task<EquipmentUpgradeResponse> Raise(string uid, string slot, int delta)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        // One note for each account and slot, written as the key, a bar and the delta. For a delta
        // of 1, "abc|1" gives the key abc, while "abc|11" doesn't match, since the bar belongs to
        // the ending.
        string name = $"eq_slotup_pending:{uid}:{slot}",
            ending = string.Create(CultureInfo.InvariantCulture, $"|{delta}"),
            waiting = store.GetText(name),
            key = PurseCalls.NewKey;
        if (waiting.EndsWith(ending, StringComparison.Ordinal))
        {
            key = waiting[..^ending.Length];
            Log.Info($"[EquipmentService] asking again for the raise of {slot} whose answer was lost");
        }
        else
        {
            store.SetText(name, key + ending);
            if (!store.Flush())
            {
                // Without a note on the disk, a lost answer couldn't be asked for again, so
                // nothing is sent.
                store.Delete(name);
                return new() { error = "ERR_DISK_REFUSES" };
            }
        }
        var request = new EquipmentUpgradeRequest
        {
            slot = slot,
            delta = delta,
            idempotencyKey = key,
        };
        EquipmentUpgradeResponse said = await Client.UpgradeAsync(request, CancellationToken.None);
        // A refusal ends the note, too. If the call throws, this isn't reached, and the next raise
        // by the same delta repeats the key.
        store.Delete(name);
        store.Flush();
        return said;
    }
}
