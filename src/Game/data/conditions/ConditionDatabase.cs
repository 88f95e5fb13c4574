/// <summary>For each status what it does, by grade.</summary>
public sealed class ConditionDatabase
{
    public const int GradeCount = 5;

    readonly Dictionary<StatusType, Entry> _lookup;

    /// <summary>Throws if a status has two entries, since it would be unclear which one counts.</summary>
    public ConditionDatabase(IEnumerable<Entry> entries) =>
        _lookup = entries.ToDictionary(static entry => entry.statusType);

    public ConditionData? Get(StatusType type, int grade = 0) =>
        type == StatusType.None || grade is < 0 or >= GradeCount || !_lookup.TryGetValue(type, out Entry? entry)
            ? null
            : entry.dataByGrade.ElementAtOrDefault(grade) ?? entry.data;

    [Folder("conditions")]
    public sealed class Entry : ContentRecord, IChecked
    {
        public required StatusType statusType;

        /// <summary>For all grades that have no record of their own.</summary>
        public ConditionData? data;
        public ConditionData[] dataByGrade = [];

        public void Check(ContentCheck check)
        {
            if (data is null && dataByGrade.Length != GradeCount)
                check.Mistake($"{Name} needs data, or {GradeCount} records in dataByGrade", nameof(dataByGrade));
            foreach (ConditionData one in data is null ? dataByGrade : [.. dataByGrade, data])
                if (one.statusTypeToApply != statusType)
                    check.Mistake($"{Name} applies {one.statusTypeToApply} and not {statusType}", nameof(statusType));
        }
    }
}
