/// <summary>
/// Files that are no records, such as templates. They are named by their files too, and records may refer to them.
/// </summary>
public interface IContentFormat
{
    /// <summary>The ending of these files, with its dot: ".xml".</summary>
    string Ending { get; }

    /// <summary>The class of fields that name such a file.</summary>
    Type Type { get; }

    /// <summary>An empty one, so that others can refer to it before it is filled.</summary>
    object Begin(string name);

    /// <summary>
    /// Runs beside the filling of records: those that are referred to exist, but their fields may be empty yet. Each
    /// file has its <see cref="ContentFile.Thing"/>. Comes again when one of them was saved, with the same things.
    /// </summary>
    void Fill(IReadOnlyList<ContentFile> files);

    /// <summary>The thing itself and all that hold a copy of it, so that they change with it.</summary>
    IReadOnlyList<object> ChangedWith(object thing);
}
