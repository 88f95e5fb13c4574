using System.Text;

namespace Engine;

/// <summary>
/// Puts several files in place together: after a power cut at any moment either all of them are new or none is. Their
/// new texts are written beside them first. Then one more file appears, the list of their names: from then on the step
/// counts as done, and the next start finishes it if need be.
/// </summary>
public sealed class SafeStep(IFiles files, string name, params SafeFile[] all)
{
    readonly Lock _lock = new();

    /// <summary>On the device when it returns.</summary>
    public void Write(params ReadOnlySpan<(SafeFile File, ReadOnlyMemory<byte> Text)> texts)
    {
        lock (_lock)
        {
            Finish();
            if (texts is [var alone])
            {
                alone.File.Write(alone.Text.Span);
                return;
            }
            var names = new List<string>();
            try
            {
                foreach ((SafeFile file, ReadOnlyMemory<byte> text) in texts)
                {
                    names.Add(file.Name);
                    file.Prepare(text.Span);
                }
                files.Write(name + ".tmp", Encoding.UTF8.GetBytes(string.Join('\n', names)));
            }
            catch (IOException)
            {
                // On a full disk half of a step would take up the room that the next save needs.
                foreach ((SafeFile file, _) in texts)
                    file.Unprepare();
                throw;
            }
            // The texts must have their names before the list has its own.
            files.Flush();
            files.Move(name + ".tmp", name);
            files.Flush();
            Finish();
        }
    }

    /// <summary>
    /// Puts in place what a stopped program had no time for. To be called before one of the files is read.
    /// </summary>
    public void Finish()
    {
        lock (_lock)
        {
            if (files.Read(name) is not { } list)
                return;
            string[] names = Encoding.UTF8.GetString(list).Split('\n');
            SafeFile[] changed = [.. all.Where(file => names.Contains(file.Name))];
            // If the disk refuses to go on in the middle, nobody may read one new text beside an old one.
            foreach (SafeFile file in changed)
                file.CountPrepared();
            foreach (SafeFile file in changed)
                file.PutPreparedInPlace();
            // The list must be gone for good before the next texts are written, or half of them would count as
            // complete.
            files.Delete(name);
            files.Flush();
        }
    }
}
