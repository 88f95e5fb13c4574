using Engine;

static class LostKeys
{
    /// <summary>Takes away all by which a device knows who plays on it.</summary>
    public static void LoseKeys(this IFiles disk)
    {
        foreach (
            string file in disk.Names()
                .Where(static name => name.StartsWith("identity", StringComparison.Ordinal))
                .ToArray()
        )
            disk.Delete(file);
    }
}
