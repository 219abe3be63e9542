using System.Diagnostics;
using System.Runtime.ExceptionServices;

namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    public static class ExceptionUtilities
    {
        /// <summary>Logs a stack trace that was captured earlier, and sets it as that of an exception that hasn't been thrown yet.</summary>
        public static Exception SetStackTrace(Exception error, StackTrace stackTrace)
        {
            var text = stackTrace.ToString();
            Log.Info(text);
            return ExceptionDispatchInfo.SetRemoteStackTrace(error, text);
        }
    }
}
