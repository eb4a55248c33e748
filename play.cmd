@echo off
rem Starts the game. Other words: play help
rem "play quick ..." builds without analysers and precompiling: sooner after an edit, slower to start.
setlocal
cd /d "%~dp0"
set program=src\sunmere\bin\Release\net10.0\sunmere.dll
set built=src\sunmere\bin\built.txt
set words=%*
set quick=false
if /i not "%~1"=="quick" goto look
set quick=true
for /f "tokens=1,*" %%a in ("%*") do set words=%%b

:look
rem Is a source newer than the last build? A program that does not start answers no, and is built again.
if not exist %built% goto build
dotnet %program% built %built% >nul 2>nul
if not %errorlevel%==0 goto build
if not exist content\fonts\jua-licence.txt call content\fonts\restore.cmd
goto start

:build
call tools\prepare.cmd
if errorlevel 1 goto failed
dotnet build src\sunmere\Sunmere.csproj -c Release -v q --nologo -p:Quick=%quick%
if not %errorlevel%==0 goto failed
echo %date% %time% >%built%

:start
rem A crash has a negative code, which "if errorlevel 1" takes for success.
dotnet %program% %words%
if %errorlevel%==0 exit /b 0

:failed
rem After a double click, which brings no words, the window would close before anybody could read why.
if not "%~1"=="" exit /b 1
set "how=%cmdcmdline:"=%"
if /i not "%how:play.cmd=%"=="%how%" pause
exit /b 1
