using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;

public sealed partial class GachaManager
{
    /// <summary>
    /// Whether the server is known to count as many catalyst stones as the screen shows. Only then may the game refuse
    /// a draw without asking it. Anything that may change the stones ends that, until the server tells their number
    /// again.
    /// </summary>
    public static class PickupCatalystConfidence
    {
        static Count Now => Game.Own<Count>();
        static int Shown => ItemManager.Instance.GetItemCount(ItemIDType.PickupCatalystStone);
        static bool IsOrdered =>
            IAPManager
                .Instance.GetPackagesByRawCategory(PickupPackagePolicy.Category)
                .Exists(static package => IAPManager.HasPendingFetchedOrder(package.Id));

        public static void Invalidate()
        {
            Now.Known = null;
            Now.Changes++;
        }

        /// <summary>Notes that stones are being bought. The caller also says when that has ended.</summary>
        public static void BeginMutation()
        {
            Invalidate();
            Now.UnderWay++;
        }

        public static void EndMutation()
        {
            Now.Changes++;
            Now.UnderWay = Math.Max(0, Now.UnderWay - 1);
        }

        /// <param name="accountGeneration">The number of the account that had asked.</param>
        public static void RecordServerExact(int count, int accountGeneration)
        {
            Invalidate();
            if (count == Shown && Now.UnderWay == 0)
                Now.Known = (count, accountGeneration, AuthRuntimeContext.Uid);
        }

        public static bool TryGetKnownCount(out int count)
        {
            count = 0;
            if (
                Now is not { UnderWay: 0, Known: { } known }
                || known.Account != AccountScopedCacheCoordinator.CurrentGeneration
                || known.Uid != AuthRuntimeContext.Uid
                || known.Stones != Shown
                || IsOrdered
            )
                return false;
            count = known.Stones;
            return true;
        }

        /// <summary>Asks the server. What changes meanwhile makes its answer worthless.</summary>
        /// <returns>Whether the count is known now.</returns>
        public static async Task<bool> RefreshFromAuthoritativeReadAsync()
        {
            if (Now.UnderWay > 0 || IsOrdered)
                return false;
            long changes = Now.Changes;
            ServerAnswer<InventoryResponse> told = await BackendClient.Ask(
                BackendClients.Inventory.GetInventoryAsync(forceRefresh: true, CancellationToken.None)
            );
            if (
                told.Said?.entries is not { } entries
                || changes != Now.Changes
                || RewardSettlement.IsAnyNewer(told.Asked)
                || IsOrdered
            )
                return false;
            RecordServerExact(
                entries
                    .Where(static entry => AccountItems.ItemOf(entry.itemId) == ItemIDType.PickupCatalystStone)
                    .Select(static entry => entry.count)
                    .DefaultIfEmpty()
                    .Max(),
                told.Asked.AccountGeneration
            );
            return Now.Known is not null;
        }

        sealed class Count
        {
            public (int Stones, int Account, string Uid)? Known;

            /// <summary>Purchases that have begun and not ended.</summary>
            public int UnderWay;

            /// <summary>The number of times that the count may have changed.</summary>
            public long Changes;
        }
    }
}
