/// <summary>What lists of stored records need again and again.</summary>
public static class SaveRecords
{
    /// <summary>In the place of the first that fits, or at the end.</summary>
    public static void Replace<T>(this List<T> list, Predicate<T> fits, T with)
    {
        int at = list.FindIndex(fits);
        if (at < 0)
            list.Add(with);
        else
            list[at] = with;
    }
}
