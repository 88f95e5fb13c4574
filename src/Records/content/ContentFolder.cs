/// <summary>
/// The folder `content` that belongs to the running program: beside it when the game is installed, above it in a
/// checkout.
/// </summary>
public static class ContentFolder
{
    public static string Find()
    {
        for (DirectoryInfo? at = new(AppContext.BaseDirectory); at is not null; at = at.Parent)
            if (Directory.Exists(Path.Combine(at.FullName, "content", "fonts")))
                return Path.Combine(at.FullName, "content");
        throw new DirectoryNotFoundException("The folder \"content\" is missing: it belongs beside the game.");
    }
}
