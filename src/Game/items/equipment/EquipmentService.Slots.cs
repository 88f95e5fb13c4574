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
        EquipmentSlotLevelsFb? before = Known.Last()?.slotLevels;
        return await InTurn(async () =>
        {
            EquipmentUpgradeResponse? answer = await Raise(uid, slot, delta);
            // The server has only repeated its lost answer to an earlier raise. So this one still has to be sent.
            if (
                answer is { ok: true, idempotent: true, slotLevels: { } told }
                && before is not null
                && LevelOf(Levels(told), slot) == LevelOf(Levels(before), slot)
            )
                answer = await Raise(uid, slot, delta);
            if (answer is not { ok: true })
                return null;
            EquipmentSlotLevelsDto levels = Levels(answer.slotLevels) ?? new(); // The raise is paid, whatever is told.
            InvalidateEquipmentStateReads();
            return new UpgradeEquipmentSlotResultDto
            {
                Earring = levels.Earring,
                Necklace = levels.Necklace,
                Ring = levels.Ring,
                Bracelet = levels.Bracelet,
                Grindstone = answer.grindstone,
            };
        });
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

    static int LevelOf(EquipmentSlotLevelsDto levels, string slot) =>
        slot switch
        {
            nameof(EquipmentType.Earring) => levels.Earring,
            nameof(EquipmentType.Necklace) => levels.Necklace,
            nameof(EquipmentType.Ring) => levels.Ring,
            _ => levels.Bracelet,
        };
}
