/// <summary>A record that has a name. It never changes after loading and is compared by identity.</summary>
public abstract class ContentRecord
{
    /// <summary>
    /// Of its file or its place in a catalog. One that stands inside another is called after both: "skeleton.attack".
    /// </summary>
    public string Name { get; protected internal set; } = "";

    public sealed override string ToString() => Name;
}
