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
        if (await InTurn(() => Raise(uid, slot, delta)) is not { ok: true, slotLevels: { } told } answer)
            return null;
        InvalidateEquipmentStateReads();
        EquipmentManager.Instance.TakeSlotLevels(told);
        return new()
        {
            Earring = told.Earring,
            Necklace = told.Necklace,
            Ring = told.Ring,
            Bracelet = told.Bracelet,
            Grindstone = answer.grindstone,
        };
    }

    static async Task<EquipmentUpgradeResponse?> Raise(string uid, string slot, int delta)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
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
                store.Delete(name);
                return null;
            }
        }
        InvalidateEquipmentStateReads();
        var request = new EquipmentUpgradeRequest
        {
            slot = slot,
            delta = delta,
            idempotencyKey = key,
        };
        ServerAnswer<EquipmentUpgradeResponse> answer = await BackendClient.Ask(
            Client.UpgradeAsync(request, CancellationToken.None)
        );
        if (answer.Said is null)
            return null;
        store.Delete(name);
        store.Flush();
        return answer.Said;
    }
}
