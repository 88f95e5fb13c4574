using Engine;

/// <summary>
/// How many draws of equipment are counted towards a piece that many draws promise. The server counts them, and the
/// save keeps what it last told.
/// </summary>
sealed class DrawCount(Func<ServerAuthorityData, (int Count, int Target)> now, Action<int, int> write)
{
    public int Count => now(SaveLoadDataManager.Instance.Server).Count;

    /// <summary>How many draws it takes. Those beyond it count towards the next piece.</summary>
    public int Target => now(SaveLoadDataManager.Instance.Server).Target;

    /// <summary>Told with the count and its target, whenever the server has told them.</summary>
    public event Action<int, int>? Changed;

    /// <param name="target">Below 1 when the answer tells neither.</param>
    public void Take(int count, int target)
    {
        if (target < 1)
            return;
        write(count, target);
        // All is paid by now. A listener that fails must not keep back what was drawn.
        Changed.Tell(count, target, "summons");
    }
}
