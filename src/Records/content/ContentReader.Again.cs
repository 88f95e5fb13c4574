using System.Reflection;

/// <summary>What became of a file that was saved while the game runs. With mistakes, nothing has changed.</summary>
public sealed record ContentChange(IReadOnlyList<object> Changed, IReadOnlyList<ContentMistake> Mistakes);

/// <summary>Reads a single file again, so that developers see at once what they have saved.</summary>
public sealed partial class ContentReader
{
    /// <summary>
    /// Records and templates stay the same objects with new values, so everything that refers to one sees the change.
    /// Call it on the game's thread, with the path below the content folder.
    /// </summary>
    public ContentChange ReadAgain(string path)
    {
        Content content = Whole;
        if (!IsContent(path))
            return new([], []);
        var file = new ContentFile(_folder, path, FormatOf(path));
        if ((file.Format?.Type ?? Owner(path)) is not { } type)
            return new([], []);

        // The new things are made apart, since their names are taken by those that they replace.
        var apart = new Content(_folder, Classes.InFolders, _formats, _elsewhere);
        Begin(file, Around(apart, isChecked: false));
        if (file.Mistakes.Count > 0)
            return new([], file.Mistakes);
        file.Join(Around(content, isChecked: false));
        // A template can also hold a record of its own, as its entry.
        Type? entryType = file.Format is null ? null : Owner(path);
        Type[] types = entryType is null ? [type] : [type, entryType];
        // Things that weren't there before are added now, since what is filled next may name them.
        var added = new List<(Dictionary<string, object> To, string Name)>();
        foreach (Type one in types)
        foreach ((string name, object thing) in apart.ListOf(one))
            if (content.ListOf(one).TryAdd(name, thing))
                added.Add((content.ListOf(one), name));

        ContentChange change = file.Format is { } format
            ? FillAgain(file, format, content.ListOf(type)[file.Name])
            : FillAgain(file, content.ListOf(type), apart.ListOf(type));
        if (change.Mistakes.Count > 0)
        {
            foreach ((Dictionary<string, object> to, string name) in added)
                to.Remove(name);
            return change;
        }
        _files.RemoveAll(old => old.Path == path);
        _files.Add(file);
        if (entryType is not null)
            foreach ((string name, object entry) in apart.ListOf(entryType))
                Copy(entry, content.ListOf(entryType)[name]);
        return change;
    }

    /// <summary>Others may hold copies of the changed one, so all files of the format are filled again.</summary>
    ContentChange FillAgain(ContentFile file, IContentFormat format, object thing)
    {
        file.Thing = thing;
        List<ContentFile> all = _files.FindAll(other => other.Format == format && other.Path != file.Path);
        all.Add(file);
        Fill();
        foreach (ContentFile one in all)
            one.Complete();
        foreach (ContentFile one in all)
            one.RunChecks(true);
        ContentMistake[] mistakes = [.. all.SelectMany(one => one.Mistakes)];
        if (mistakes.Length == 0)
            return new(format.ChangedWith(thing), []);

        // Back to what the file held before.
        all.Remove(file);
        if (_files.Find(old => old.Path == file.Path && old.Root is not null) is { } before)
            all.Add(before);
        Fill();
        return new([], mistakes);

        void Fill()
        {
            foreach (ContentFile one in all)
                one.Forget();
            file.FillRecords();
            format.Fill(all);
        }
    }

    static ContentChange FillAgain(ContentFile file, Dictionary<string, object> known, Dictionary<string, object> fresh)
    {
        file.FillRecords();
        file.Complete();
        file.RunChecks(true);
        foreach ((string name, object record) in fresh)
            if (known[name].GetType() != record.GetType())
                file.Mistake(1, $"{name} was a {known[name].GetType().Name}; its class changes with the next start");
        if (file.Mistakes.Count > 0)
            return new([], file.Mistakes);
        foreach ((string name, object record) in fresh)
            Copy(record, known[name]);
        return new([.. fresh.Keys.Select(name => known[name])], []);
    }

    static void Copy(object from, object to)
    {
        for (Type? type = from.GetType(); type is not null; type = type.BaseType)
            foreach (
                FieldInfo field in type.GetFields(
                    BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly
                )
            )
                field.SetValue(to, field.GetValue(from));
    }
}
