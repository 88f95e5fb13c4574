try
{
    return args switch
    {
        ["sheet", .. string[] rest] => Sheet.Draw(rest),
        ["strip", .. string[] rest] => Strip.Draw(rest),
        ["check", .. string[] rest] => Check.Run(rest),
        ["bake", .. string[] rest] => Bake.Run(rest),
        ["sounds"] => SoundBake.Run(),
        _ => Help(),
    };
}
catch (Exception e) when ((e as AggregateException)?.InnerException is FormatException || e is FormatException)
{
    // Written as compilers do, so that a build shows it as its own error.
    Console.Error.WriteLine($"baker : error : {(e.InnerException as FormatException ?? e).Message}");
    return 1;
}

static int Help()
{
    Console.Error.WriteLine("""
        Baker sheet FILES_OR_FOLDERS -o out.png [--silhouette] [--cell 96]   pictures side by side
        Baker strip FIGURE -o out.png [--cell 96]                            a figure in all its clips
        Baker check [FILES_OR_FOLDERS]                                       what is wrong with pictures
        Baker bake [--out FOLDER]                                            atlas pages and their index, for the game
        Baker sounds                                                         effects and music from their recipes
        """);
    return 2;
}
