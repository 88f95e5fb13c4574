/// <summary>Changes lists of stored records.</summary>
public static class SaveRecords
{
    /// <summary>Puts the record in the place of the first that fits, or at the end.</summary>
    public static void Replace<T>(this List<T> list, Predicate<T> fits, T with)
    {
        int at = list.FindIndex(fits);
        if (at < 0)
            list.Add(with);
        else
            list[at] = with;
    }
}
