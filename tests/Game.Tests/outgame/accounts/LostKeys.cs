using Engine;

static class LostKeys
{
    /// <summary>Deletes the files that tell who plays on this device.</summary>
    public static void LoseKeys(this ForgetfulFiles disk)
    {
        foreach (
            string file in disk.Names()
                .Where(static name => name.StartsWith("identity", StringComparison.Ordinal))
                .ToArray()
        )
            disk.Delete(file);
    }
}
