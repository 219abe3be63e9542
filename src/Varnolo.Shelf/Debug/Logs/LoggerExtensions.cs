namespace Varnolo.Debug.Logs;

/// <summary>Groups log entries by indenting them.</summary>
internal static class LoggerExtensions
{
    extension(Logger logger)
    {
        /// <summary>Indents all following entries by another tab.</summary>
        public void PushTab()
        {
            logger.Indentation++;
            if (logger.Indentation > Logger.MaxIndentation) Log.Error("Invalid tab count");
        }

        /// <summary>Indents all following entries by one tab less.</summary>
        public void PopTab()
        {
            logger.Indentation--;
            if (logger.Indentation < 0) Log.Error("Invalid tab count");
        }
    }

    // For the current logger, which is called GLogger. The first two do nothing if there is none.
    extension(Logger)
    {
        /// <summary>Indents all following entries by one tab less.</summary>
        public static void UnTab() => Logger.GLogger?.PopTab();

        /// <summary>Logs a message, and can also indent the log.</summary>
        /// <param name="preTab">Whether to indent this entry and all following ones by another tab.</param>
        /// <param name="postTab">Whether to indent only the following entries by another tab.</param>
        public static void SendInfo(string message, bool preTab = false, bool postTab = false)
        {
            if (preTab) Logger.GLogger?.PushTab();
            Logger.GLogger?.SendLocalFile(message, stackTrace: "", LogType.Log);
            if (postTab) Logger.GLogger?.PushTab();
        }

        public static void RegisterOnError(Action action) => Logger.OnError += action;
    }
}
