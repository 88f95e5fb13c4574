/// <summary>The checkout in which a command is given.</summary>
static class Checkout
{
    /// <summary>Its folder.</summary>
    public static string Find()
    {
        for (
            string? folder = Directory.GetCurrentDirectory();
            folder is not null;
            folder = Path.GetDirectoryName(folder)
        )
            if (Directory.Exists(Path.Combine(folder, "content", "art")))
                return folder;
        throw new FormatException("There is no content/art here or above.");
    }
}
