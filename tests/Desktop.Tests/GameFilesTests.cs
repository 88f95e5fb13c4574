using Xunit;

public sealed class GameFilesTests
{
    [Theory]
    [InlineData("", false)]
    [InlineData("save", true)]
    [InlineData("add", true)]
    [InlineData("delete", true)]
    [InlineData("rename", true)]
    public void Content_is_checked_again_after_any_change(string change, bool isSeen)
    {
        string folder = Directory.CreateTempSubdirectory("content-").FullName, inner = Path.Combine(folder, "enemies"), bat = Path.Combine(inner, "bat.json");
        try
        {
            DateTime checkedAt = DateTime.UtcNow.AddMinutes(-1);
            Directory.CreateDirectory(inner);
            File.WriteAllText(bat, "{}");
            foreach (string old in new[] { bat, inner, folder }) Directory.SetLastWriteTimeUtc(old, checkedAt.AddMinutes(-1));
            if (change == "save") File.WriteAllText(bat, "{ }");
            if (change == "add") File.WriteAllText(Path.Combine(inner, "rat.json"), "{}");
            if (change == "delete") File.Delete(bat);
            if (change == "rename") File.Move(bat, Path.Combine(inner, "rat.json"));
            Assert.Equal(isSeen, GameFiles.HasChanged(folder, checkedAt));
        }
        finally { Directory.Delete(folder, true); }
    }
}
