/// <summary>How often each came.</summary>
sealed class Tally : SortedDictionary<string, int>
{
    public void Add(string what) => this[what] = this.GetValueOrDefault(what) + 1;
}
