/// <summary>A folder on the disk for one test, which goes with it whether it passes or not.</summary>
public sealed class TestFolder : IDisposable
{
    public string FullPath { get; } = Directory.CreateTempSubdirectory("test-").FullName;

    /// <summary>Where a file of that name lies in it.</summary>
    public string this[string name] => Path.Combine(FullPath, name);

    public void Dispose() => Directory.Delete(FullPath, recursive: true);
}
