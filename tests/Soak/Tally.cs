/// <summary>Counts how often each name has occurred.</summary>
sealed class Tally() : SortedDictionary<string, int>(StringComparer.Ordinal)
{
    public void Add(string what) => AddMany(what, 1);

    public void AddMany(string what, int times) => this[what] = this.GetValueOrDefault(what) + times;
}
