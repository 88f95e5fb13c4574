using Engine;

/// <summary>Remembers what was copied and opened.</summary>
public sealed class TestDesktop : IDesktop
{
    public string Clipboard { get; set; } = "";
    public List<Uri> Opened { get; } = [];

    public bool Open(Uri page)
    {
        Opened.Add(page);
        return true;
    }
}
